using Tirro.EarTraining;
using static ContentBuilder.Course.CourseCards;
using static ContentBuilder.Course.Sequences;

namespace ContentBuilder.Course;

using Card = Flashcard<EarTrainingChallenge>;

/// <summary>Topics in which the direction of a melody tells whether the chord is I or V.</summary>
internal sealed class CueTopics(Arranger band, Random random)
{
    /// <summary>
    /// Limits the patterns for each key and length, so a key gets at most 3 * 7 = 21 sequences.
    /// </summary>
    private const int ManyPatterns = 7;

    /// <summary>
    /// The random draw only chooses between the high and the low form of a cue. The direction
    /// depends on the degree alone, so the hint in the description holds either way.
    /// </summary>
    public IEnumerable<Card> ChordChanges() => Endings().Concat(
        from key in Keys
        from length in new[] { 2, 3, 4 }
        from pattern in Combinations(length, [1, 5], allowMultipleOccurrences: true).Take(ManyPatterns)
        let degrees = pattern.ToArray()
        select Sequence(
            "Chord Changes",
            "Identify the sequence of <i>V</i> and <i>I</i> chords. You will hear an <b>upward</b> melody with "
            + "<i>V</i> and <b>downward</b> melody with <i>I</i>.",
            ["I", "V"], [.. degrees.Select(Scale.Degree)],
            Layers(key, degrees, degrees.SelectMany(degree => Cue(degree, random.NextSingle() >= 0.5f))),
            [.. degrees.Select(static _ => EarTrainingChallenge.Hidden)]));

    public IEnumerable<Card> UpsideDown() => UpsideDownEndings().Concat(
        from key in Keys
        let scale = new Scale(key)
        from first in new[] { 1, 5 }
        from second in new[] { 1, 5 }
        from third in new[] { 0, 1, 5 }
        where first != second || second != third
        let degrees = new[] { first, second, third }.Where(static degree => degree > 0).ToArray()
        let isHighFirst = third == 1
        select Sequence(
            "Chord Changes",
            "Identify the sequence of <i>V</i> and <i>I</i> chords. You will hear a <b>downward</b> melody with "
            + "<i>I</i> and <b>upward</b> melody with <i>V</i>.",
            [WithChord(scale, 1), WithChord(scale, 5)], [.. degrees.Select(degree => WithChord(scale, degree))],
            Layers(key, degrees, degrees.SelectMany((degree, i) => Cue(degree, i == 1 ? !isHighFirst : isHighFirst))),
            [.. degrees.Select(static _ => EarTrainingChallenge.Hidden)]));

    /// <summary>Returns the last chords of a cadence, which resolves or doesn't.</summary>
    internal static IEnumerable<int> Cadence(int middle, bool resolve, int length) =>
        ((int[])(resolve ? [1, middle, 5, 1] : [1, middle, 1, 5])).TakeLast(length);

    /// <summary>Returns the melody for the last chords of a cadence, with a rest after each.</summary>
    internal static IEnumerable<int> Melody(bool resolve, bool dominant7, int length, bool reversed) =>
        MakeDirectionalCueMelodyTriplets(resolve, dominant7).TakeLast(length)
            .SelectMany(figure => (reversed ? figure.Reverse() : figure).Append(Rest));

    /// <summary>
    /// Options and answers both get their labels here, so an answer matches its option exactly.
    /// </summary>
    private static string WithChord(Scale scale, int degree) => scale.DegreeChordName(degree);

    /// <summary>
    /// Returns four half-tone steps from the key's first note, two for each playing of the chord.
    /// Both forms for 5 rise and both others fall; a degree other than 5 is treated as I.
    /// </summary>
    private static int[] Cue(int degree, bool upper) => (degree, upper) switch
    {
        (5, true) => [2, 4, 5, 5],
        (5, false) => [-1, 0, 2, 2],
        (_, true) => [7, 5, 4, 4],
        (_, false) => [4, 2, 0, 0],
    };

    /// <summary>
    /// With a middle chord of 2 and a length of 3, the chords are 2, 5, 1 if the cadence resolves
    /// and 2, 1, 5 if not.
    /// </summary>
    private IEnumerable<Card> Endings() =>
        from place in Distribute([true, false], Keys)
        from length in new[] { 2, 3 }
        from middle in new[] { 2, 5 }
        from resolve in new[] { true, false }
        select Quiz(
            "Chord Changes",
            "Does the music <b>end</b> on a <i>V</i> chord with an upward melody or an <i>I</i> chord with a downward "
            + "melody?",
            ["Ends on I", "Ends on V"], resolve ? "Ends on I" : "Ends on V",
            Layers(
                place.Item2, Cadence(middle, resolve, length),
                Melody(resolve, place.Item1, length, reversed: false)));

    private IEnumerable<Card> UpsideDownEndings() =>
        from place in Distribute([true, false, false, true], [true, false], Keys)
        from length in new[] { 2, 3 }
        from resolve in new[] { true, false }
        let scale = new Scale(place.Item3)
        let options = new[] { 1, 5 }.Select(degree => $"Ends on {WithChord(scale, degree)}").ToArray()
        select Quiz(
            "Upside Down",
            "Does the music <b>end</b> on an <i>I</i> chord with an upward melody or a <i>V</i> chord with a downward "
            + "melody?",
            options, options[resolve ? 0 : 1],
            Layers(
                place.Item3, Cadence(place.Item1 ? 4 : 2, resolve, length),
                Melody(resolve, place.Item2, length, reversed: true)));

    /// <summary>Returns the music of a card. Each chord is played twice, since the melody has four notes for
    /// it.</summary>
    private List<SamplerSequence> Layers(int key, IEnumerable<int> degrees, IEnumerable<int> melody) =>
    [
        .. band.ComposeBackingTrack(key, RepeatElements(degrees), withPercussion: false),
        band.PickMelodySlices(Above(RootOf(key), melody)),
    ];
}
