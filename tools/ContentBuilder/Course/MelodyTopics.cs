/*
 * Makes the cards for two topics on the direction of a melody. UpOrDown begins with pairs of
 * single notes and goes on with short melodies; ChordCompanion plays such melodies over the home
 * chord, then several in a row with percussion. Notes are numbers in half tones, which the
 * arranger turns into slices of a recording.
 */
using Orvo.Core.Utility;
using Tirro.EarTraining;
using static ContentBuilder.Course.CourseCards;
using static ContentBuilder.Course.Sequences;
using Random = System.Random;

namespace ContentBuilder.Course;

using Card = Flashcard<EarTrainingChallenge>;

/// <summary>Topics about whether a melody goes up or down: first alone, then with a chord.</summary>
internal sealed class MelodyTopics(Arranger band, Random random)
{
    /// <summary>
    /// The first notes run from 55 to 66 and the intervals from -7 to 6, so the melody bank has to
    /// cover 48 to 72.
    /// </summary>
    private const int LowestNote = 55, Notes = 12, WidestFall = -7, Intervals = 14;

    /// <summary>A note that no bank has, and so is silent.</summary>
    private const int Pause = -1;

    /// <summary>
    /// The order decides the ids, since cards are numbered as they come: falling before rising, low
    /// before high.
    /// </summary>
    private static readonly bool[] Both = [false, true];

    public IEnumerable<Card> UpOrDown => HigherOrLower().Concat(
        from key in Keys
        from goesUp in Both
        from higher in Both
        select Quiz(
            "Up or Down", "Does the melody go up or down?", ["Up", "Down"], goesUp ? "Up" : "Down",
            [band.PickMelodySlices(SelectMelodyDirection(goesUp, higher, RootOf(key)))]));

    /// <summary>
    /// The home chord is played twice, to last as long as the melody.
    /// </summary>
    public IEnumerable<Card> ChordCompanion => (
        from key in Keys
        from goesUp in Both
        from higher in Both
        select Quiz(
            "Chord Companion", "Does the melody go up or down?", ["Up", "Down"], goesUp ? "Up" : "Down",
            [
                .. band.ComposeBackingTrack(key, [1, 1], withPercussion: false),
                band.PickMelodySlices(SelectMelodyDirection(goesUp, higher, RootOf(key))),
            ])).Concat(UpsAndDowns());

    /// <summary>
    /// The shuffles run as soon as UpOrDown is read, not when its cards are enumerated, so each
    /// reading gives other pairs.
    /// </summary>
    private IEnumerable<Card> HigherOrLower()
    {
        var notes = Enumerable.Range(LowestNote, Notes).ToArray();
        var intervals = Enumerable.Range(WidestFall, Intervals).ToArray();
        notes.Shuffle(random);
        intervals.Shuffle(random);
        // Zip stops after the twelve notes, so three of the fifteen intervals go unused. The 0 in
        // front makes sure that at least one card has "Equal" as its answer. Note 60 with interval
        // -7 plays 60, then 53, and the answer is "Lower".
        return notes.Zip(intervals.Prepend(0), (note, interval) => Quiz(
            "Higher or Lower", "Is the second pitch equal to, higher than, or lower than the first?",
            ["Higher", "Equal", "Lower"], interval > 0 ? "Higher" : interval < 0 ? "Lower" : "Equal",
            [band.PickMelodySlices([note, Pause, note + interval, Pause])]));
    }

    /// <summary>Creates cards with several melodies in a row. Rising ones are low and falling ones high, so that all
    /// end on the same note.</summary>
    private IEnumerable<Card> UpsAndDowns() =>
        from place in Distribute([2, 3, 4], Keys)
        let ups = Combinations(place.Item1, [true, false], allowMultipleOccurrences: true)
        from pattern in ups.Select(static up => up.ToArray())
        where RunLengthsBelow3(pattern)
        select Sequence(
            "Ups & Downs",
            "You will hear multiple three-note melodies in a sequence. Choose 'Up' or 'Down' for each one.",
            ["Up", "Down"], [.. pattern.Select(static up => up ? "Up" : "Down")],
            [
                .. band.ComposeBackingTrack(
                    place.Item2, Enumerable.Repeat(1, 2 * pattern.Length), withPercussion: true),
                band.PickMelodySlices(pattern.SelectMany(up => SelectMelodyDirection(up, !up, RootOf(place.Item2)))),
            ]);
}
