using Orvo.UI;
using Tirro.UI;

namespace Tirro.Shell;

/// Greets the learner and leads on to what there is to do.
public static class HomePage
{
    public static PageEntry Entry { get; } = new("home", "Home", Build) { Icon = "home" };

    private static SceneObject Build() => new("Home")
    {
        RectNode.Fill(),
        new SceneObject("Sky") { Place.Top(240), new RoundedImage { Gradient = Looks.Gradient("sunrise") } },
        PageFrame.Column(0, TabBar.Height + 24, 12, Top(), Tuner(), Settings()),
    };

    private static SceneObject Top()
    {
        var top = Greeting.Build();
        top.Add(new LayoutElement { Preferred = new(-1, 66) });
        return top.With(Buttons.Icon("menu", MainMenu.Open, Place.Right(-8, 44, 44)));
    }

    private static SceneObject Tuner() => new SceneObject("Tuner")
    {
        new LayoutElement { Preferred = new(-1, 150) },
        new RoundedImage { Gradient = Looks.Gradient("songs gradient"), Radius = 24, Shadow = Looks.Elevation("2") },
        new Mask { Radius = 24 }, new Button { Clicked = { static () => RouterSingleton.PushUrl("tune/") } },
        new FocusRing { Radius = 24 },
        new SceneObject("Ornament") { new RectNode { Anchor = new(1, 0.5f), SizeDelta = Vector2.Zero, Position = new(-58, 0) } }
            .With(Parts.Rosette(0, 0, 120, 0.16f, (1, 0.022f), (0.87f, 0.05f), (0.715f, 0.021f), (0.59f, 0.05f), (0.43f, 0.021f))),
        new SceneObject("Play")
        {
            Place.Right(22, 72, 72), new RoundedImage { Radius = Radii.Capsule, Shadow = Looks.Elevation("2") },
            Parts.Icon("tuner", Place.Middle(36, 36), "action-primary"),
        },
    }.With(
        Parts.Text("BEFORE YOU PLAY", "Overline", Place.At(20, 16, 240, 20), "white/default"),
        Parts.Text("Tune your ukulele", "Heading 2", Place.At(20, 38, 230, 64), "white/default"),
        Parts.Text("Four strings, one minute", "Caption 1", Place.At(20, 114, 240, 20), "white/default"));

    private static SceneObject Settings() => Cards.Leading("Settings", static () => RouterSingleton.PushUrl("settings/"), 96).With(
        new SceneObject("Tile")
        {
            Place.Left(16, 64, 64), new RoundedImage { Radius = 16, Colour = Looks.Colour("yellow/100") },
            Parts.Icon("settings", Place.Middle(32, 32), "yellow/700"),
        },
        Parts.Text("Make yourself at home", "Title 1", Place.At(96, 24, 230, 26)),
        Parts.Text("Microphone, headphones and help", "Caption 1", Place.At(96, 50, 230, 20)));
}
