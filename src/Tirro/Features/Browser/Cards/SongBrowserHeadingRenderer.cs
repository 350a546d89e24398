using Tirro.UI;

namespace Tirro.Browser;

/// How many songs were found, and how they are sorted.
public sealed class SongBrowserHeadingRenderer : ContentItemRenderer
{
    public const float Height = 48;

    /// These say no more than the count.
    private static readonly string[] Untitled = ["All Songs", "Search Results"];

    private SongBrowserHeadingRenderer() { }

    public static SceneObject Build() =>
        new("Found") { Place.Top(Height), new Group(), new SongBrowserHeadingRenderer() };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        Object.Refill();
        var (title, count) = (item["title"].AsText, item["songCount"].AsText);
        if (Untitled.Contains(title))
            Object.Add(Parts.Text(count, "Heading 2", RectNode.Fill(), vertical: VerticalAlignment.Middle));
        else
            Object.With(
                Parts.Text(
                    (context as PlayPageViewContent)?.GetDisplayTag(title) ?? title, "Heading 2", Place.Top(28)),
                Parts.Text(count, "Caption 1", Place.Bottom(18)));
        if (context is PlayPageViewContent page)
            Object.Add(Buttons.Link(
                FilterSheet.NameOf(page.PlayPage.SortingMode), () => FilterSheet.Show(page), Place.Right(0, 200, 32),
                "sort"));
    }
}
