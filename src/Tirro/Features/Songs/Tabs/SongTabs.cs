using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The tabs between the pages of a song: to play it, its strumming and its chords.</summary>
internal static class SongTabs
{
    /// <summary>The distance from the left edge in a large window.</summary>
    public const float LargeWindowLeft = 24;
    public const float LargeWindowRight = LargeWindowLeft + Width;

    /// <summary>The distance of the tabs' lower edge from the top of a large window.</summary>
    public const float LargeWindowBottom = LargeWindowTop + Height;

    /// <summary>The distance from the upper edge in a low window.</summary>
    public const float LowWindowTop = 52;
    public const float LowWindowBottom = LowWindowTop + Height;

    private const float LargeWindowTop = 80;
    private const float Width = 210;
    private const float Height = 32;
    private const float Inset = 3;

    private static readonly (string Title, string Route)[] Pages =
        [("Song", "/karaoke/player"), ("Strum", "/karaoke/strum"), ("Chords", "/karaoke/chords")];

    /// <summary>Builds the tabs.</summary>
    /// <param name="currentTab">The index of the current page.</param>
    /// <param name="leaving">Called before another page opens.</param>
    public static SceneObject Build(int currentTab, Action? leaving = null)
    {
        var rect = Anchored.TopLeft(PageFrame.Margin, 54, Width, Height);
        SceneObject[] headers = [.. Pages.Select(static page => new SceneObject("Name")
        {
            Parts.Label(page.Title, "Button 2", null, HorizontalAlignment.Center, VerticalAlignment.Middle),
            new TextStyler(), new ColorStyler(),
        })];
        TirrookeTabView view = new()
        {
            TabHeader = [.. headers.Select(static header => header.GetOrAdd<TextStyler>())],
            TabHeaderColor = [.. headers.Select(static header => header.GetOrAdd<ColorStyler>())],
        };
        view.SetTabHighlight(currentTab);
        return new SceneObject("Song tabs")
        {
            rect,
            Responsive.Layouts(
                rect, Anchored.TopLeft(PageFrame.Margin, LowWindowTop, Width, Height),
                Anchored.TopLeft(LargeWindowLeft, LargeWindowTop, Width, Height)),
            view,
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-sunken") },
            new SceneObject("Shown")
            {
                TabRect(currentTab), new SceneObject("Pill")
                {
                    RectNode.Fill(Inset), new RoundedImage
                    {
                        Radius = CornerRadius.Capsule,
                        Colour = Theme.Colour("surface-white"), Shadow = Theme.Elevation("1"),
                    },
                },
            },
        }.With(Pages.Select((page, i) => new SceneObject(page.Title + " tab")
        {
            TabRect(i), new Touchable(),
            new Button { IsPointerOnly = i == currentTab, Clicked = { () => Open(page.Route) } }, new FocusRing(),
            new HoverShade(), headers[i],
        }));

        void Open(string route)
        {
            if (route == Pages[currentTab].Route)
                return;
            leaving?.Invoke();
            TirrookeTabView.RouteForSong(route);
        }
    }

    private static RectNode TabRect(int index) => new()
    {
        AnchorMin = new((float)index / Pages.Length, 0), AnchorMax = new((index + 1f) / Pages.Length, 1),
    };
}
