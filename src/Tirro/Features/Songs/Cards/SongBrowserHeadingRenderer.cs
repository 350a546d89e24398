using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

[GenerateJson("browser_header")]
internal sealed partial record SongBrowserHeadingItem(
    string Title = "", [JsonName("songCount")] string SongCount = "") : CardItem;

/// <summary>The heading above the results of a song search: how many songs were found, and how they are
/// sorted.</summary>
public sealed class SongBrowserHeadingRenderer : ContentItemRenderer
{
    public const float Height = 34;

    /// <summary>Titles that aren't shown, since they say no more than the count.</summary>
    private static readonly string[] HiddenTitles = ["All Songs", "Search Results"];

    private SongBrowserHeadingRenderer() { }

    public static SceneObject Build() =>
        new("Found") { Anchored.Top(Height), new Group(), new SongBrowserHeadingRenderer() };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        SongBrowserHeadingItem item = new(json);
        Object.ReplaceChildren();
        var (title, count) = (item.Title, item.SongCount);
        var buttonWidth = 0f;
        if (context is PlayPageViewContent page)
        {
            var order = Buttons.Link(
                PlayPageSort.NameOf(page.PlayPage.SortingMode), () => page.SettingsPanelActive.Value = true,
                icon: "sort");
            buttonWidth = order.Rect.Width;
            Object.Add(order);
            title = page.GetDisplayTag(title);
        }

        var isTitled = !HiddenTitles.Contains(title);
        Object.Add(new SceneObject("Words")
        {
            Anchored.Inside(0, 0, buttonWidth, 0), new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
        }.With(isTitled ? [Parts.Line(title, "Heading 3", new())] : []).With(BuildCountLabel(count, isTitled)));
    }

    /// <summary>Builds the label with the number of songs. Beside a long title, the title is shortened and not the
    /// number.</summary>
    private static SceneObject BuildCountLabel(string songs, bool isBesideTitle)
    {
        var count = Parts.Line(songs, isBesideTitle ? "Caption 1" : "Heading 3", new());
        return count.With(new LayoutElement { Min = new(count.GetOrAdd<TextLabel>().PreferredWidth, -1) });
    }
}
