using Orvo.UI;
using Tirro.UI;

namespace Tirro.Shell;

/// Greets the learner and leads on to what there is to do.
internal static class HomePage
{
    public static PageEntry Entry { get; } = new("home", "Home", Build) { Icon = "home" };

    private static SceneObject Build() => new("Home")
    {
        RectNode.Fill(),
        new SceneObject("Sky") { Place.Top(240), new RoundedImage { Gradient = Looks.Gradient("sunrise") } },
        PageFrame.Column(new ReadingWidth { Widest = 1020, Bottom = NavBar.Height + 24 }, 0, 12, Top(),
            SideBySide.Build("Offers", Tuner(), Settings())),
    };

    private static SceneObject Top()
    {
        var top = Greeting.Build();
        top.Add(new LayoutElement { Preferred = new(-1, 66) });
        return top.With(Buttons.Icon("menu", MainMenu.Open, Place.Right(-8, 44, 44)));
    }

    private static SceneObject Tuner() => Cards.Hero(
        "Before you play", "Tune your ukulele", "Four strings, one minute", "tuner",
        static () => RouterSingleton.PushUrl("tune/"));

    private static SceneObject Settings() => Cards.Leading("Settings", OpenSettings, 96).With(
        new SceneObject("Tile")
        {
            Place.Left(16, 64, 64), new RoundedImage { Radius = 16, Colour = Looks.Colour("yellow/100") },
            Parts.Icon("settings", Place.Middle(32, 32), "yellow/700"),
        },
        Parts.Text("Make yourself at home", "Title 1", Place.At(96, 24, 230, 26)),
        Parts.Text("Tuning, microphone and help", "Caption 1", Place.At(96, 50, 230, 20)));

    private static void OpenSettings() => RouterSingleton.PushUrl("settings/");
}
