namespace Tirro.Browser;

/// <summary>An item's place in a list, and its card once somebody has looked there. A list may hold
/// thousands.</summary>
internal sealed class DisplayItem(JsonNode item, ContentItemTemplate template)
{
    public JsonNode Item => item;

    public ContentItemTemplate Template => template;

    /// <summary>The same from one render to the next.</summary>
    public string? Id => item["id"] is { Exists: true } id ? id.AsText : null;

    /// <summary>Where the list wants the card, in its own way of counting.</summary>
    public float Position { get; set; }

    /// <summary>Across the list, as parts of its width.</summary>
    public float From { get; set; }

    public float To { get; set; } = 1;

    /// <summary>Between it and the next one beside it, where that isn't the list's own.</summary>
    public float? GapBeside { get; set; }

    /// <summary>Along the list, where it isn't the card's own.</summary>
    public float Length { get; set; }

    /// <summary>Along the list, from its beginning.</summary>
    public float BeginsAt { get; set; }

    public float EndsAt { get; set; }

    /// <summary>Where the last of all cards up to this one ends.</summary>
    public float MaxEndSoFar { get; set; }

    /// <summary>The time at which the card fades in, if it is in view by then.</summary>
    public double? AppearTime { get; set; }

    public SceneObject? Instance { get; set; }

    /// <summary>Whether there is a card to hide.</summary>
    public bool Hide()
    {
        Instance?.Active = false;
        return Instance is not null;
    }

    /// <summary>Gives up a hidden card that can be made again.</summary>
    public void Release()
    {
        if (template.StaticHeight <= 0 || Instance is not { Active: false })
            return;
        Instance.Destroy();
        Instance = null;
    }
}
