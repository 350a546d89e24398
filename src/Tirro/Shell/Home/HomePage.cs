using Tirro.Practice;
using Tirro.Rewards;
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
            Tuner(), DailyChallengeButton.Build(), SideBySide.Build("Music", Songs(), Chords()), Settings()),
    };

    private static SceneObject Top()
    {
        var top = Greeting.Build();
        top.Add(new LayoutElement { Preferred = new(-1, 66) });
        return top.With(
            ProgressionHeader.Build(Place.Right(40, ProgressionHeader.Width, 44)),
            Buttons.Icon("menu", MainMenu.Open, Place.Right(-8, 44, 44)));
    }

    private static SceneObject Tuner() => Cards.Hero(
        "Before you play", "Tune your ukulele", "Four strings, one minute", "tuner",
        static () => RouterSingleton.PushUrl("tune/"));

    private static SceneObject Songs() => Leading(
        "Play a song", "Chords and words move along", "songs", "blue/100", "blue/700", "play/");

    private static SceneObject Chords() => Leading(
        "Look up a chord", "See it, and hear it", "chord-grid", "coral/100", "coral/600",
        ChordLibraryPage.Address);

    private static SceneObject Settings() => Leading(
        "Make yourself at home", "Tuning, microphone and help", "settings", "yellow/100", "yellow/700",
        "settings/");

    private static SceneObject Leading(
        string title, string more, string icon, string ground, string colour, string address) =>
        Cards.Leading(title, () => RouterSingleton.PushUrl(address), 96).With(
            new SceneObject("Tile")
            {
                Place.Left(16, 64, 64), new RoundedImage { Radius = 16, Colour = Looks.Colour(ground) },
                Parts.Icon(icon, Place.Middle(32, 32), colour),
            },
            Parts.Text(title, "Title 1", Place.At(96, 24, 230, 26)),
            Parts.Text(more, "Caption 1", Place.At(96, 50, 240, 20)));
}
