namespace Tirro.EarTraining;

/// <summary>A scale degree, and the names of the recorded slices with its chord and its melody notes.</summary>
internal sealed record ChordOption(
    string ChordDegree, IReadOnlyList<string> ChordSamples, IReadOnlyList<string> MelodySamples);

/// <summary>Gives a random chord progression to the view on the same object, for tests.</summary>
internal sealed class FlashcardChordSequenceDebugInstaller(
    ISliceSampler sampler, IReadOnlyList<ChordOption> chordOptions, int sequenceLength) : Behaviour
{
    public FlashcardChordSequence GenerateChordSequenceFlashcard()
    {
        ChordOption[] chosen = [.. Enumerable.Range(0, sequenceLength).Select(_ => PickRandom(chordOptions))];
        return new(
            new("Flashcard", "Flashcard", "Prompt"), true,
            [
                new(sampler, [.. chosen.Select(static option => PickRandom(option.ChordSamples))]),
                new(sampler, [.. chosen.Select(static option => PickRandom(option.MelodySamples))]),
            ],
            [.. chordOptions.Select(static option => option.ChordDegree)], [],
            [.. chosen.Select(static option => option.ChordDegree)]);
    }

    protected override void StartStep() =>
        Object.Get<FlashcardChordSequenceView>()?.SetValue(GenerateChordSequenceFlashcard());

    private static T PickRandom<T>(IReadOnlyList<T> options) => options[Stage.Running.Random.NextInt(0, options.Count)];
}

/// <summary>Gives a random major or minor chord to the view on the same object, for tests.</summary>
internal sealed class FlashcardMajorMinorDebugInstaller(
    ISliceSampler sampler, IReadOnlyList<string> majorChords, IReadOnlyList<string> minorChords, int sequenceLength)
    : Behaviour
{
    public FlashcardSingleChoice GenerateMajorMinorGuessFlashcard()
    {
        var random = Stage.Running.Random;
        var isMajor = random.NextFraction > 0.5f;
        var chords = isMajor ? majorChords : minorChords;
        return new(
            new("Flashcard", "Flashcard", "Prompt"), true,
            [new(sampler, [.. Enumerable.Repeat(chords[random.NextInt(0, chords.Count)], sequenceLength)])],
            ["Major", "Minor"], "", isMajor ? "Major" : "Minor");
    }

    protected override void StartStep() =>
        Object.Get<FlashcardSingleChoiceView>()?.SetValue(GenerateMajorMinorGuessFlashcard());
}
