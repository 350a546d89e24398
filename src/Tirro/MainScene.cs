using Modules.Splash;
using Orvo.Usage;
using Tirro.UI;

namespace Tirro;

/// What stands behind the splash. Its pages are still to come, and it says so.
public static class MainScene
{
    public static SceneObject Build()
    {
        SceneObject page = new("Main")
        {
            new Canvas(), new UsageManager(), new Arrival(), new RoundedImage { Colour = Looks.Colour("surface-page") },
        };
        page.Add(Line("Nothing to play yet", "Heading 1", 40));
        page.Add(Line("The tuner, the songs and the lessons are still being built.", "Body 1", -10));
        return page;
    }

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
