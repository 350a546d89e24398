using Tirro.Shell;
using static Gallery.Parts;

namespace Gallery;

/// <summary>A page of the final look: gradients, cards with shadows, icons and texts, and a list that scrolls below a
/// bar.</summary>
public static class HomeScene
{
    public static SceneObject Build()
    {
        var content = new RectNode
        {
            AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1), SizeDelta = new(0, 1300),
        };
        return new("Home")
        {
            new Canvas { Reference = new(412, 892) },
            new RoundedImage { Colour = Looks.Colour("surface-page") },
            new SceneObject("Scroll")
            {
                RectNode.Fill(), new Mask(), new ScrollView { Content = content },
                new SceneObject("Content")
                {
                    content,
                    new SceneObject("Sky")
                    {
                        At(0, 0, 412, 240), new RoundedImage { Gradient = Looks.Gradient("sunrise") },
                    },
                    Text("Good evening", "Caption 1", 20, 13), Text("Hi, Noa!", "Heading 2", 20, 32),
                    Chip("flame", "5", 215, "coral/100", "coral/500"), Chip("check", "1/4", 278, "blue/50", "blue/700"),
                    Goal("7"),
                    Hero(), Practice(), Levels(),
                    Text("Today's songs", "Heading 3", 22, 616),
                    Text("See all", "Button 2", 290, 620, "text-link", 100, HorizontalAlignment.Right),
                    Song("Lantern Bay", "Mira Holt", "ukulele", 20, 650, "C", "Am", "F"),
                    Song("Skip to My Lou", "Traditional", "songs", 180, 650, "F", "C", "G7"),
                    Song("Paper Boats", "The Tall Pines", "jam", 340, 650, "G", "D"),
                    Song("Morning Tide", "Mira Holt", "sparkle", 20, 826, "D", "Em", "A"),
                    Song("Apple Road", "The Tall Pines", "heart", 180, 826, "Em", "F"),
                    Song("Two Lanterns", "Traditional", "ukulele", 340, 826, "Am", "G"),
                },
            },
            Bar(),
        };
    }

    private static SceneObject Chip(string icon, string text, float x, string ground, string colour) => new("Chip")
    {
        At(x, 21, text.Length > 1 ? 70 : 56, 36),
        new RoundedImage { Colour = Looks.Colour(ground), Radius = Radii.Capsule },
        Icon(icon, 10, 8, 20, colour), Text(text, "Title 2", 34, 7, colour, 40),
    };

    private static SceneObject Goal(string text) => new("Goal")
    {
        At(353, 15, 46, 46), new RoundedImage { Radius = Radii.Capsule },
        new SceneObject("Track") { RectNode.Fill(3), new Ring { Thickness = 4, Colour = Looks.Colour("bar-track") } },
        new SceneObject("Done")
        {
            RectNode.Fill(3), new Ring { Thickness = 4, Amount = 0.7f, Colour = Looks.Colour("yellow/300") },
        },
        Text(text, "Button 1", 0, 13, "yellow/700", 46, HorizontalAlignment.Center),
    };

    private static SceneObject Hero() => Cards.Hero(
            "Continue · Module 2", "3. Your first song with C and Am", "13 of 52 lessons", "play", static () => { },
            At(20, 74, 372, 150))
        .With(Progress.Bar(At(20, 126, 200, 8), 25, "yellow/300", Colour.White.WithAlpha(0.25f)));

    private static SceneObject Practice() => Card("Practice", 236, 220).With(
        Text("Today's practice", "Title 1", 16, 16), Dot(300, "icon-success"), Dot(315, "empty"), Dot(330, "empty"),
        Dot(345, "empty"),
        Tile("check", "Tune", 0, null, "green/forest"), Tile("chord-grid", "Chord", 1, "chords gradient"),
        Tile("strumming-hand", "Strum", 2, "skill gradient"), Tile("songs", "Song", 3, "songs gradient"),
        Buttons.Primary("Practise · 10 minutes", static () => { }, At(16, 160, 340, Buttons.CardHeight)));

    private static SceneObject Dot(float x, string colour) => new("Dot")
    {
        At(x, 23, 10, 10), new RoundedImage { Colour = Looks.Colour(colour), Radius = Radii.Capsule },
    };

    private static SceneObject Tile(
        string icon, string name, int place, string? gradient, string text = "text-primary") =>
        new SceneObject(name) { At(16 + place * 87.3f, 54, 78, 90) }.With(
            gradient is null ? Done(icon) : Pictures.Tile(At(0, 0, 78, 64), icon, gradient),
            Text(name, "Button 2", 0, 72, text, 78, HorizontalAlignment.Center));

    private static SceneObject Done(string icon) => new("Done")
    {
        At(0, 0, 78, 64), new RoundedImage { Radius = 14, Colour = Looks.Colour("surface-success") },
        Icon(icon, 22, 15, 34, "green/forest"),
    };

    private static SceneObject Levels() => Card("Levels", 468, 132).With(
        Level("LEVEL 6", "Chords", "chord-grid", 0, 0.56f, "progress/chords-1"),
        Level("LEVEL 4", "Skill", "strumming-hand", 1, 0.32f, "progress/skills-1"),
        Level("LEVEL 5", "Songs", "songs", 2, 0.8f, "progress/songs-1"),
        Level("LEVEL 3", "Routine", "tuner", 3, 0.45f, "progress/routine-1"));

    private static SceneObject Level(string level, string name, string icon, int place, float amount, string colour) =>
        new(name)
        {
            At(12 + place * 89, 16, 80, 110),
            Progress.Ring(At(8, 0, 64, 64), amount, icon, colour),
            Text(level, "Overline", 0, 70, "text-primary", 80, HorizontalAlignment.Center),
            Text(name, "Caption 1", 0, 88, "text-tertiary", 80, HorizontalAlignment.Center),
        };

    private static SceneObject Song(
        string title, string artist, string icon, float x, float y, params string[] chords) =>
        new(title)
        {
            At(x, y, 148, 160), new RoundedImage { Radius = 20, Shadow = Looks.Elevation("1") },
            Pictures.Song(At(10, 10, 128, 66), icon, chords[0], chords[1]),
            Text(title, "Title 2", 10, 84), Text(artist, "Caption 2", 10, 106),
            new SceneObject("Chords") { At(10, 130, 128, 20), new HorizontalGroup { Spacing = 4 } }
                .With(chords.Select(Tags.Chord)),
        };

    private static SceneObject Card(string name, float y, float height) => new(name)
    {
        At(20, y, 372, height), new RoundedImage { Radius = 20, Shadow = Looks.Elevation("1") },
    };

    private static SceneObject Bar() => NavBar.Build(FrameScene.Tabs).With(new AtHome());

    private sealed class AtHome : Behaviour
    {
        protected override void StartStep() => Object.Get<SimpleButtonGroup>()?.SelectButtonInternal(0);
    }
}
