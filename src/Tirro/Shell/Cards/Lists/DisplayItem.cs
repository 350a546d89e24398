namespace Tirro.Shell;

/// <summary>An item of a list, with its position. Its card is created only when it scrolls into view.</summary>
internal sealed class DisplayItem(JsonNode item, ContentItemTemplate template)
{
    public JsonNode Item => item;

    public ContentItemTemplate Template => template;

    /// <summary>Identifies the item when the list is rendered again. Null if it has no id.</summary>
    public string? Id => item["id"] is { Exists: true } id ? id.AsText : null;

    /// <summary>Where the card stands: its distance in logical pixels from the beginning of the list, or the index of
    /// its cell in a grid.</summary>
    public float Position { get; set; }

    /// <summary>The left edge, as a fraction of the list's width.</summary>
    public float From { get; set; }

    /// <summary>The right edge, as a fraction of the list's width.</summary>
    public float To { get; set; } = 1;

    /// <summary>The gap to the next card beside it, or null for the list's own.</summary>
    public float? GapToNeighbour { get; set; }

    /// <summary>The length along the list, or 0 for the card's own.</summary>
    public float Length { get; set; }

    /// <summary>The offset of the card from the beginning of the list, in logical pixels.</summary>
    public float BeginsAt { get; set; }

    public float EndsAt { get; set; }

    /// <summary>The largest <see cref="EndsAt"/> of all items up to this one.</summary>
    public float MaxEndSoFar { get; set; }

    /// <summary>The time at which the card fades in, if it is in view by then.</summary>
    public double? AppearTime { get; set; }

    /// <summary>The item's card, or null while there is none.</summary>
    public SceneObject? Instance { get; set; }

    /// <summary>Hides the card. False if there is none.</summary>
    public bool Hide()
    {
        Instance?.Active = false;
        return Instance is not null;
    }

    /// <summary>Destroys a hidden card, if it can be made again.</summary>
    public void DestroyHiddenCard()
    {
        if (template.StaticHeight <= 0 || Instance is not { Active: false })
            return;
        Instance.Destroy();
        Instance = null;
    }
}
