namespace Tirro.Browser;

/// An item's place in a list, and its card once somebody has looked there. A list may hold thousands.
internal sealed class DisplayItem(JsonNode item, ContentItemTemplate template)
{
    public JsonNode Item => item;

    public ContentItemTemplate Template => template;

    /// The same from one render to the next.
    public string? Id => item["id"] is { Exists: true } id ? id.AsText : null;

    /// Where the list wants the card, in its own way of counting.
    public float At { get; init; }

    public int Column { get; init; }

    /// Along the list, from its beginning.
    public float BeginsAt { get; set; }

    public float EndsAt { get; set; }

    /// The time at which the card fades in, if it is in view by then.
    public double? Appears { get; set; }

    public SceneObject? Card { get; set; }

    /// Whether there is a card to hide.
    public bool Hide()
    {
        Card?.Active = false;
        return Card is not null;
    }

    /// Gives up a hidden card that can be made again.
    public void Release()
    {
        if (template.StaticHeight <= 0 || Card is not { Active: false })
            return;
        Card.Destroy();
        Card = null;
    }
}
