/*
 * Stacks three flashcard exercises and a card pool view in one column. All exercises draw on one
 * piano sampler, but each has its own player, whose object must also join the scene. A debug
 * installer is added to each exercise with the slice names it may use. The two chord sequences
 * differ only in whether they judge at the end.
 */
using Tirro.EarTraining;

namespace Gallery;

/// <summary>Flashcards of ear training: a single choice, a row of chords that is judged at once or at the end, and
/// spaced repetition.</summary>
public static class FlashcardsScene
{
    private static readonly string[] Major = ["major_60_0", "major_60_5", "major_60_7"];
    private static readonly string[] Minor = ["minor_60_2", "minor_60_9"];

    /// <summary>
    /// Each option carries two lists of slice names, and the sequence players are made with two
    /// tracks.
    /// </summary>
    private static readonly ChordOption[] Options =
    [
        new("I", ["major_60_0"], ["major_64_0"]), new("IV", ["major_60_5"], ["major_64_5"]),
        new("V", ["major_60_7"], ["major_64_7"]),
    ];

    public static SceneObject Build()
    {
        var piano = Load("piano");
        FlashcardSingleChoiceView choice = new(Player(piano, 1, out var first));
        choice.Object.Add(new FlashcardMajorMinorDebugInstaller(piano, Major, Minor, 2));
        FlashcardChordSequenceView atEach = new(Player(piano, 2, out var second), judgesAtEnd: false),
            atEnd = new(Player(piano, 2, out var third), judgesAtEnd: true);
        atEach.Object.Add(new FlashcardChordSequenceDebugInstaller(piano, Options, 3));
        atEnd.Object.Add(new FlashcardChordSequenceDebugInstaller(piano, Options, 3));
        return new("Flashcards")
        {
            new Canvas(), PageFrame.Background(), first, second, third,
            PageFrame.Column(
                0, 24, 24, choice.Object, atEach.Object, atEnd.Object, new DebugFlashcardsPoolView(3).Object),
        };
    }

    /// <summary>
    /// Returns the player for the view and, through shown, the object that holds it, which Build
    /// puts in the scene.
    /// </summary>
    private static AsyncAudioTestPlayer Player(ISliceSampler sampler, int layers, out SceneObject shown)
    {
        AsyncAudioTestPlayer player = new([.. Enumerable.Repeat(new AsyncAudioProcessor.Track(sampler, []), layers)]);
        shown = new("Player") { player };
        return player;
    }

    /// <summary>
    /// The name has to match both an entry in the layout file and a .wav file.
    /// </summary>
    private static SliceSampler Load(string name)
    {
        var layouts = JsonNode.Parse(
            File.ReadAllBytes(Path.Combine(Folders.Packaged, "pages", "ears", "samplers.json")));
        // First throws if no layout has this name, so a wrong name stops the scene from being
        // built.
        var sampler = SliceSampler.FromJson(layouts.Items.First(layout => layout["name"].AsText == name));
        sampler.SlicesClip = SoundClip.Decode(
            File.ReadAllBytes(Path.Combine(Folders.Packaged, "sounds", "ears", name + ".wav")));
        return sampler;
    }
}
