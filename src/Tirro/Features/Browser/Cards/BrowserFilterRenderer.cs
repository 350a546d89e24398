/*
 * Draws a row of chips for the search: a removable one for each genre filter in the item, then a
 * switch for vocals. Build assembles the empty row, and Render fills it; the chips act on the page
 * given as context.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Browser;

/// What narrows the search, to be taken away one by one. The chords stand above the list already.
public sealed class BrowserFilterRenderer : ContentItemRenderer
{
    public const float Height = Chips.Height + 8;

    private BrowserFilterRenderer() { }

    public static SceneObject Build() => new("Filters")
    {
        Place.Top(Height), new Group(), new BrowserFilterRenderer(),
        new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
    };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        // Chips are appended below, so those of an earlier item must go first.
        Object.Refill();
        if (context is not PlayPageViewContent page)
            return;
        // Filters of other types get no chip.
        foreach (var filter in item["content"].Items)
            if (filter["type"].AsText == "genre" && filter["value"].AsText is var tag)
                Object.Add(Chips.Removable(page.GetDisplayTag(tag), () => page.ToggleGenre(tag, false)));
        Object.Add(Chips.Choice(
            "With vocals", page.PlayPage.VocalsMode == VocalsMode.VocalsOnly,
            isOn => page.SetVocals(isOn ? VocalsMode.VocalsOnly : VocalsMode.All), "microphone"));
    }
}
