/*
 * Draws its chords and slices with the running stage's dice and wraps them in cards that share one
 * plain base card. Both generators pick through Any, so the lists they draw from must not be
 * empty.
 */
namespace Tirro.EarTraining;

/// <summary>A chord degree with the slices that sound like it.</summary>
internal sealed record ChordOption(
    string ChordDegree, IReadOnlyList<string> ChordSamples, IReadOnlyList<string> MelodySamples);

/// <summary>Single cards at random, to try their views with.</summary>
internal static class DebugFlashcards
{
    private static readonly SpacedFlashcard Plain = new("Flashcard", "Flashcard", "Prompt");

    private static Dice Dice => Stage.Running.Dice;

    public static FlashcardChordSequence GenerateChordSequenceFlashcard(
        ISliceSampler sampler, IReadOnlyList<ChordOption> chordOptions, int sequenceLength)
    {
        ChordOption[] drawn = [.. Enumerable.Range(0, sequenceLength).Select(_ => Any(chordOptions))];
        return new(
            Plain, true,
            [
                new(sampler, [.. drawn.Select(static option => Any(option.ChordSamples))]),
                new(sampler, [.. drawn.Select(static option => Any(option.MelodySamples))]),
            ],
            [.. chordOptions.Select(static option => option.ChordDegree)], [],
            [.. drawn.Select(static option => option.ChordDegree)]);
    }

    public static FlashcardSingleChoice GenerateMajorMinorGuessFlashcard(
        ISliceSampler sampler, IReadOnlyList<string> majorChords, IReadOnlyList<string> minorChords, int sequenceLength)
    {
        var isMajor = Dice.Fraction > 0.5f;
        var chord = Any(isMajor ? majorChords : minorChords);
        // One slice is repeated, not drawn anew for each place.
        return new(
            Plain, true, [new(sampler, [.. Enumerable.Repeat(chord, sequenceLength)])], ["Major", "Minor"], "",
            isMajor ? "Major" : "Minor");
    }

    private static T Any<T>(IReadOnlyList<T> from) => from[Dice.Whole(0, from.Count)];
}
