/*
 * Creates quiz and sequence cards in which the learner hears a progression and names its hidden
 * chords. Each public method is a lazy query: the cards are made, and the band composes their
 * music, only while a caller enumerates it. The band chooses with a random generator, so a second
 * enumeration can give other music. The order of the from clauses is the order of the cards, with
 * the last clause changing fastest. Chords are scale degrees until Names turns them into chord
 * names of the key.
 */
using Tirro.EarTraining;
using static ContentBuilder.Course.CourseCards;
using static ContentBuilder.Course.Sequences;
using static Tirro.EarTraining.EarTrainingChallenge;

namespace ContentBuilder.Course;

using Card = Flashcard<EarTrainingChallenge>;

/// <summary>Topics about chord progressions: whether they resolve, and which chord lies between.</summary>
internal sealed class CadenceTopics(Arranger band)
{
    /// <summary>
    /// Must not be less than the number of different hidden chords in a ChordMaster card, or a
    /// right answer would be cut off.
    /// </summary>
    private const int MostOptions = 5;

    /// <summary>
    /// Each one ends on 1 or 5, because HomeOrAway offers only these two as answers.
    /// </summary>
    private static readonly int[][] Progressions =
    [
        [1, 5], [5, 1], [1, 5, 1], [5, 5, 1], [1, 4, 5], [4, 1, 5], [4, 5, 1], [2, 5, 1], [2, 4, 1], [6, 5, 1],
        [1, 6, 5], [6, 5, 1], [1, 4, 2, 5], [1, 4, 5, 1], [1, 2, 5, 1], [1, 2, 4, 5], [1, 2, 4, 1], [1, 6, 4, 5],
        [1, 6, 4, 1], [3, 6, 2, 5], [3, 6, 2, 1], [6, 2, 5, 1], [6, 2, 5, 5],
    ];

    /// <summary>
    /// Each one ends on 5, and NewEnding adds the 1 or 6 that follows.
    /// </summary>
    private static readonly int[][] BeginningsOfEndings =
        [[2, 5], [1, 2, 5], [4, 5], [1, 4, 5], [6, 4, 5], [4, 2, 5], [2, 4, 5], [3, 6, 2, 5], [4, 1, 5], [2, 1, 5]];

    /// <summary>
    /// Each one ends on 5 here too. ChordMaster adds the ending, so a card has at least three
    /// chords.
    /// </summary>
    private static readonly int[][] Beginnings =
    [
        [1, 2, 5], [1, 4, 5], [1, 6, 5], [1, 4, 2, 5], [1, 6, 2, 5], [1, 2, 4, 5], [2, 5], [2, 4, 5], [2, 1, 5],
        [2, 4, 5], [4, 5], [4, 2, 5], [4, 1, 5], [4, 6, 5], [4, 5, 6, 5], [3, 6, 2, 5], [3, 4, 5], [6, 2, 5],
        [6, 4, 5],
    ];

    private static readonly bool[] Both = [true, false];

    /// <summary>
    /// Gives 24 cards for each key. The melody is one more layer above the backing track; it needs
    /// the root as a note, such as 67 for key 7, while the chords take the key itself.
    /// </summary>
    public IEnumerable<Card> MixedUp() =>
        from key in Keys
        from middle in new[] { 2, 5 }
        from length in new[] { 2, 3, 4 }
        from flip in Both
        from resolve in Both
        let scale = new Scale(key)
        let options = new[] { $"Ends on I ({scale.ChordName(1)})", $"Ends on V ({scale.ChordName(5)})" }
        select Quiz(
            "Mixed Up",
            "The melody moves freely. Is the final chord <i>I</i> or <i>V</i>? Does the music end in a resolution (I) "
            + "or mid-sentence (V)?",
            options, options[resolve ? 0 : 1],
            [
                .. Backing(key, RepeatElements(CueTopics.Cadence(middle, resolve, length))),
                band.PickMelodySlices(
                    Above(RootOf(key), CueTopics.Melody(resolve, dominant7: true, length, reversed: flip))),
            ]);

    public IEnumerable<Card> BuildUpChord() =>
        from middle in new[] { 1, 2, 4 }
        from key in Keys
        let names = Names(key)
        select Quiz(
            "The Build-up Chord",
            "Between I and V, there's one of: ii (minor), I or IV (major). Which one do you hear?",
            [names(1), names(2), names(4)], names(middle), Backing(key, [1, middle, 5]), [names(1), Hidden, names(5)]);

    public IEnumerable<Card> NewEnding() =>
        from ending in new[] { 1, 6 }
        from beginning in BeginningsOfEndings
        from key in Keys
        let names = Names(key)
        select Quiz(
            "Resolve into vi (minor) or I (major)",
            "These progressions move through V and resolve on either I (major) or vi (minor). Which one?",
            [names(1), names(6)], names(ending), Backing(key, [.. beginning, ending]),
            [.. beginning.Select(names), Hidden]);

    /// <summary>
    /// The union always gives the degrees 1, 2, 4, 5 and 6, and sorting puts them in the same order
    /// on each card, so the options don't give away the answer.
    /// </summary>
    public IEnumerable<Card> BuildUpAndWrap() =>
        from middle in new[] { 1, 6, 2, 4 }
        from ending in new[] { 1, 6 }
        from key in Keys
        let names = Names(key)
        let degrees = new[] { 1, middle, 5, ending }
        select Sequence(
            "Build-up and Wrap", "Start on I, pass through V. Find the build-up chord and the ending!",
            [.. degrees.Union([1, 2, 4, 6]).Order().Select(names)], [.. degrees.Select(names)], Backing(key, degrees),
            [names(1), Hidden, names(5), Hidden]);

    /// <summary>Returns cards for all progressions, and then a second time for those with more than two
    /// chords.</summary>
    public IEnumerable<Card> ChordalCues() =>
        from shortest in new[] { 2, 3 }
        from key in Keys
        from degrees in Progressions
        where degrees.Length >= shortest
        select degrees.Length > 2 && degrees.All(static degree => degree is 1 or 5)
            ? HomeAndAway(key, degrees) : HomeOrAway(key, degrees);

    /// <summary>
    /// At least one end is shown, and if it is only the last chord, the beginning has at most three
    /// chords. The hidden chords come first in the union, so that Take can't drop them: for 3 4 5 1
    /// with only the end shown, 3 4 5 are hidden and the options are 3 4 5 1 2. Sorting by name
    /// then conceals which ones came first.
    /// </summary>
    public IEnumerable<Card> ChordMaster() =>
        from showBegin in Both
        from showEnd in Both
        from ending in new[] { 1, 6 }
        from beginning in Beginnings
        where showBegin || showEnd && beginning.Length <= 3
        from key in Keys
        let names = Names(key)
        let degrees = (int[])[.. beginning, ending]
        let hidden = degrees[(showBegin ? 1 : 0)..^(showEnd ? 1 : 0)]
        select Sequence(
            "Chord Master",
            $"Take your cue from the {(showBegin ? "opening" : "last")} chord and complete the sequence.",
            [.. hidden.Union([1, 2, 4, 5, 6]).Take(MostOptions).Select(names).Order(StringComparer.OrdinalIgnoreCase)],
            [.. degrees.Select(names)], Backing(key, degrees),
            [
                showBegin ? names(degrees[0]) : Hidden, .. degrees[1..^1].Select(static _ => Hidden),
                showEnd ? names(ending) : Hidden,
            ]);

    private static Func<int, string> Names(int key) => new Scale(key).DegreeChordName;

    /// <summary>
    /// Returns a new list for each card, so that no two cards share their layers.
    /// </summary>
    private List<SamplerSequence> Backing(int key, IEnumerable<int> degrees) =>
        band.ComposeBackingTrack(key, degrees, withPercussion: true);

    private Card HomeAndAway(int key, int[] degrees)
    {
        var names = Names(key);
        return Sequence(
            "Resolving Chords", "Identify the sequence of <i>I</i> and <i>V</i> chords", [names(1), names(5)],
            [.. degrees.Select(names)], Backing(key, degrees),
            [names(degrees[0]), .. degrees.Skip(1).Select(static _ => Hidden)]);
    }

    /// <summary>
    /// Asks only for the last chord and shows the others. This also covers 1 5 and 5 1, where a
    /// sequence would leave just one chord to find.
    /// </summary>
    private Card HomeOrAway(int key, int[] degrees)
    {
        var names = Names(key);
        return Quiz(
            "Resolving Chords",
            "With no melody, listen to the chords—does the progression end in resolution (I) or not (V)?",
            [names(1), names(5)], names(degrees[^1]), Backing(key, degrees), [.. degrees[..^1].Select(names), Hidden]);
    }
}
