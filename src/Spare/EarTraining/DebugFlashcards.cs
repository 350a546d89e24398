namespace Tirro.EarTraining;

/// <summary>A scale degree, and the slices with its chord.</summary>
internal sealed record ChordOption(
    string ChordDegree, IReadOnlyList<string> ChordSamples, IReadOnlyList<string> MelodySamples);

/// <summary>Gives a random chord progression to the view on the same object, for tests.</summary>
internal sealed class FlashcardChordSequenceDebugInstaller(
    ISliceSampler sampler, IReadOnlyList<ChordOption> chordOptions, int sequenceLength) : Behaviour
{
    public FlashcardChordSequence GenerateChordSequenceFlashcard()
    {
        ChordOption[] drawn = [.. Enumerable.Range(0, sequenceLength).Select(_ => Any(chordOptions))];
        return new(
            new("Flashcard", "Flashcard", "Prompt"), true,
            [
                new(sampler, [.. drawn.Select(static option => Any(option.ChordSamples))]),
                new(sampler, [.. drawn.Select(static option => Any(option.MelodySamples))]),
            ],
            [.. chordOptions.Select(static option => option.ChordDegree)], [],
            [.. drawn.Select(static option => option.ChordDegree)]);
    }

    protected override void StartStep() =>
        Object.Get<FlashcardChordSequenceView>()?.SetValue(GenerateChordSequenceFlashcard());

    private static T Any<T>(IReadOnlyList<T> from) => from[Stage.Running.Random.NextInt(0, from.Count)];
}

/// <summary>Gives a random major or minor chord to the view on the same object, for tests.</summary>
internal sealed class FlashcardMajorMinorDebugInstaller(
    ISliceSampler sampler, IReadOnlyList<string> majorChords, IReadOnlyList<string> minorChords, int sequenceLength)
    : Behaviour
{
    public FlashcardSingleChoice GenerateMajorMinorGuessFlashcard()
    {
        var dice = Stage.Running.Random;
        var isMajor = dice.Fraction > 0.5f;
        var chords = isMajor ? majorChords : minorChords;
        return new(
            new("Flashcard", "Flashcard", "Prompt"), true,
            [new(sampler, [.. Enumerable.Repeat(chords[dice.NextInt(0, chords.Count)], sequenceLength)])],
            ["Major", "Minor"], "", isMajor ? "Major" : "Minor");
    }

    protected override void StartStep() =>
        Object.Get<FlashcardSingleChoiceView>()?.SetValue(GenerateMajorMinorGuessFlashcard());
}
