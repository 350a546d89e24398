/*
 * Writes the song count, with the title where it says something, and on the page of songs adds a
 * link that names the sorting and opens the filter sheet.
 */
using Tirro.UI;

namespace Tirro.Browser;

/// How many songs were found, and how they are sorted.
public sealed class SongBrowserHeadingRenderer : ContentItemRenderer
{
    public const float Height = 34;

    private const float OrderWidth = 150;

    /// These say no more than the count.
    private static readonly string[] Untitled = ["All Songs", "Search Results"];

    private SongBrowserHeadingRenderer() { }

    public static SceneObject Build() =>
        new("Found") { Place.Top(Height), new Group(), new SongBrowserHeadingRenderer() };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        // Render adds its parts one by one below, so what an earlier call left has to go first.
        Object.Refill();
        var (title, count) = (item["title"].AsText, item["songCount"].AsText);
        SceneObject words = new("Words")
        {
            Place.Inside(0, 0, OrderWidth, 0), new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
        };
        // With a title from Untitled the count itself is the heading; otherwise it follows as a
        // caption. A title may be a search tag, which GetDisplayTag turns into its readable name,
        // or returns as it is when unknown.
        Object.Add(Untitled.Contains(title)
            ? words.With(Parts.Line(count, "Heading 3", new()))
            : words.With(
                Parts.Line((context as PlayPageViewContent)?.GetDisplayTag(title) ?? title, "Heading 3", new()),
                Parts.Line(count, "Caption 1", new())));
        if (context is PlayPageViewContent page)
            Object.Add(Buttons.Link(
                FilterSheet.NameOf(page.PlayPage.SortingMode), () => FilterSheet.Show(page),
                Place.Right(0, OrderWidth, 32), "sort"));
    }
}
