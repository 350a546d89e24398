using Modules.Splash;
using Orvo.UI;
using Orvo.Usage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro;

/// What stands behind the splash. Its pages are still to come, and it says so.
public static class MainScene
{
    private static readonly LayoutConfig[] Layouts =
    [
        new(LayoutType.Any, new(412, 892)) { PaddingWidth = 16, GutterWidth = 16, ColumnsCount = 4 },
        new(LayoutType.PhoneLandscapeAny, new(892, 412))
        {
            PaddingWidth = 16, GutterWidth = 16, ColumnsCount = 8, MatchWidthOrHeight = 1,
        },
        new(LayoutType.TabletAny, new(1180, 820)) { PaddingWidth = 24, GutterWidth = 16, ColumnsCount = 12, MatchWidthOrHeight = 1 },
    ];

    public static SceneObject Build()
    {
        SceneObject[] layers = [Pages(), PopupLayer.Build(), ToastLayer.Build()];
        SceneObject main = new("Main")
        {
            new SceneObject("Logic") { new TirroModelOwner(), new TirroLogic() }, new SceneObject("Usage") { new UsageManager() },
            new SceneObject("Layout")
            {
                new LayoutManager { LayoutConfigs = Layouts, CanvasScalers = [.. layers.SelectMany(l => l.GetAll<Canvas>())] },
            },
        };
        foreach (var layer in layers)
            main.Add(layer);
        return main;
    }

    private static SceneObject Pages() => new("Pages")
    {
        new Canvas(), new RoundedImage { Colour = Looks.Colour("surface-page") }, new Arrival(),
        Line("Nothing to play yet", "Heading 1", 40),
        Line("The tuner, the songs and the lessons are still being built.", "Body 1", -10),
    };

    private static SceneObject Line(string text, string style, float y) => new(text)
    {
        new RectNode { AnchorMin = new(0, 0.5f), AnchorMax = new(1, 0.5f), Position = new(0, y), SizeDelta = new(-40, 60) },
        new TextLabel
        {
            Text = text, Colour = Looks.TextColour(style), VerticalAlign = VerticalAlignment.Middle,
            Style = Looks.Text(style) with { Align = HorizontalAlignment.Center },
        },
    };

    private sealed class Arrival : Behaviour
    {
        protected override void StartStep() => SplashController.UnloadSplash();
    }
}
