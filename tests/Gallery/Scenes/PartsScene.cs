/*
 * Lays out the shared buttons, chips, segments, tags and song pictures in one column, so that they
 * can be looked at together. Most parts get a callback that does nothing. The two segment controls
 * are the exception: both call Turn, which moves the one progress bar. The helpers below wrap
 * parts into rows of a fixed height or change a finished button.
 */
using Spare;
using Tirro.Songs;

namespace Gallery;

/// <summary>The buttons, options and marks that pages share.</summary>
public static class PartsScene
{
    public static SceneObject Build()
    {
        // The bar is made ahead of the tree because Turn captures it and the column places it.
        var bar = Progress.Bar(Anchored.Middle(372, Progress.Height), 60);
        return new("Parts")
        {
            new Canvas(), PageFrame.Background(),
            PageFrame.Column(12, 24, 14,
                Progress.Steps(Anchored.Top(6), 3, 6).With(new LayoutElement { Preferred = new(-1, 6) }),
                Buttons.Primary("Play all", Nothing, icon: "play"), Buttons.Secondary("Later", Nothing),
                Buttons.Tertiary("See my calendar", Nothing), Disabled(Buttons.Primary("Not yet", Nothing)),
                Line(48, Buttons.Round("share", Nothing), Buttons.Round("edit", Nothing),
                    Buttons.Round("filter", Nothing, null, "white/default", "blue/700"),
                    Buttons.Round("close", Nothing, null, "text-secondary", "surface-sunken"),
                    Buttons.Icon("settings", Nothing)),
                Sections.Title("Today's songs", "See all", Nothing),
                Sections.Heading("Genre"),
                Line(Chips.Height, Chips.Choice("Folk", true, Tell), Chips.Choice("Pop", false, Tell),
                    Chips.Choice("Country", false, Tell), Chips.Choice("Blues", false, Tell)),
                Line(
                    Chips.Height, Chips.Removable("Beginner", Nothing),
                    Chips.Choice("With vocals", false, Tell, "microphone")),
                Segments.Build(
                    ["All", "Vocals", "No vocals"], 1, Turn, Anchored.Middle(372, 48), style: Segments.Style.Strong),
                Segments.Build(["Auto", "Chromatic", "By ear"], 0, Turn, icons: ["microphone", "songs", "volume"]),
                bar,
                Line(20, Tags.Chord("C"), Tags.Chord("Am"), Tags.Chord("F"),
                Tags.Chord("G7"), Tags.New(), Tags.Difficulty("Easy")),
                Line(60, Enumerable.Range(1, 5).Select(Stripes)),
                Line(60, Enumerable.Range(1, 5).Select(static seed =>
                    SongAvatar.Build(Anchored.Middle(60, 60), ["C", "Cmaj7", "Am", "G7"], seed)))),
        };

        // Places 0, 1 and 2 set the bar to 0, 50 and 100. The set is asked to send no callback.
        void Turn(int place) => bar.Get<Orvo.UI.Visual.ProgressBar>()?.Set(place * 50, sendCallback: false);
    }

    /// <summary>
    /// Seeds 1 to 5 get the same three chord counts, so differences between the five pictures come
    /// from the seed alone.
    /// </summary>
    private static SceneObject Stripes(int seed)
    {
        var song = SongAvatar2.Build(Anchored.Middle(60, 60), seed);
        song.Get<SongAvatar2>()?.SetChords(new Dictionary<string, int> { ["G"] = 9, ["C"] = 4, ["Dm"] = 1 });
        return song;
    }

    /// <summary>
    /// The height goes into a layout element, because the column around the line decides its size
    /// from that.
    /// </summary>
    private static SceneObject Line(float height, params IEnumerable<SceneObject> parts) => new SceneObject("Line")
    {
        new LayoutElement { Preferred = new(-1, height) },
        new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
    }.With(parts);

    /// <summary>
    /// Changes the button it is given and returns that same object, so the call can stand inside
    /// the list. An object without a SimpleButton comes back unchanged.
    /// </summary>
    private static SceneObject Disabled(SceneObject button)
    {
        button.Get<Orvo.UI.Visual.SimpleButton>()?.Disabled = true;
        return button;
    }

    /// <summary>
    /// Leaves the other chips alone, so this scene doesn't make the choices exclude each other.
    /// </summary>
    private static void Tell(bool isOn) { }

    private static void Nothing() { }
}
