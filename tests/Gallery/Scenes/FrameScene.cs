/*
 * Runs the page navigator with five tabs and one inner page, in a layout that follows the device.
 * Build creates the navigator first, because the layout manager needs the canvases of its scene.
 * Once the scene starts, Opening pushes the home route; from there the button on a tab page pushes
 * the inner page, whose title bar goes back.
 */
using Tirro.Shell;

namespace Gallery;

/// <summary>Pages with a navigation bar: at the bottom in portrait, and on the left in landscape.</summary>
public static class FrameScene
{
    /// <summary>
    /// Only these entries have an icon; Build adds the inner page separately, after them.
    /// </summary>
    public static readonly IReadOnlyList<PageEntry> Tabs =
    [
        First("home", "Home", "home"), First("learn", "Learn", "learn"), First("songs", "Songs", "songs"),
        First("practice", "Practice", "practice"), First("tune", "Tune", "tuner"),
    ];

    public static SceneObject Build()
    {
        PageNavigator pages = new(new Feature { Pages = [.. Tabs, new("inner", "Inner page", Inner)] });
        return new("Frame")
        {
            new SceneObject("Device") { new DeviceManager() }, pages.Scene,
            new SceneObject("Layout")
            {
                new LayoutManager
                {
                    // Collected once, at this moment, so a canvas added to the navigator's scene
                    // later isn't in the list.
                    CanvasScalers = [.. pages.Scene.GetAll<Canvas>()],
                    LayoutConfigs =
                    [
                        new(LayoutType.Any, new(412, 892)),
                        new(LayoutType.PhoneLandscapeAny, new(892, 412)) { MatchWidthOrHeight = 1 },
                        new(LayoutType.TabletAny, new(1180, 820)) { MatchWidthOrHeight = 1 },
                    ],
                },
            },
            new Opening(),
        };
    }

    /// <summary>
    /// The page is given as a function, so its objects are made when that function is called and
    /// not when the static list is filled.
    /// </summary>
    private static PageEntry First(string route, string title, string icon) => new(route, title, () => new(title)
    {
        RectNode.Fill(),
        PageFrame.Column(
            0, PageFrame.BarHeight + 24, 12, Sections.Title(title),
            Buttons.Primary("Go deeper", static () => RouterSingleton.PushUrl("inner/"))),
    })
    {
        Icon = icon,
    };

    private static SceneObject Inner() => new("Inner")
    {
        RectNode.Fill(), PageFrame.Background(), PageFrame.TitleBar("Inner page", RouterSingleton.GoBack),
    };

    private sealed class Opening : Behaviour
    {
        /// <summary>
        /// Left to the start step so that the route is pushed after Build has finished the
        /// navigator and layout.
        /// </summary>
        protected override void StartStep() => RouterSingleton.PushUrl("home/");
    }
}
