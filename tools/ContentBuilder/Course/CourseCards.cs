using Tirro.EarTraining;

namespace ContentBuilder.Course;

/// <summary>Creates the cards of the course, and the parts of their melodies.</summary>
internal static class CourseCards
{
    /// <summary>A rest in a melody that <see cref="Above"/> hasn't transposed yet.</summary>
    public const int Rest = int.MinValue;

    /// <summary>The keys of the course: C, D, F, G and B flat.</summary>
    public static readonly int[] Keys = [0, 2, 5, 7, 10];

    private const int MiddleC = 60;

    /// <summary>Creates a question for which one of the options is right.</summary>
    public static Flashcard<EarTrainingChallenge> Quiz(
        string title, string description, IReadOnlyList<string> options, string correctAnswer,
        IReadOnlyList<SamplerSequence> sampleLayers, IReadOnlyList<string>? visualPrompt = null) =>
        Card(EarTrainingChallengeType.Quiz, title, description, options, [correctAnswer], sampleLayers, visualPrompt);

    /// <summary>Creates a question for which options have to be put in order. The answer also contains those that the
    /// question shows.</summary>
    public static Flashcard<EarTrainingChallenge> Sequence(
        string title, string description, IReadOnlyList<string> options, IReadOnlyList<string> correctAnswer,
        IReadOnlyList<SamplerSequence> sampleLayers, IReadOnlyList<string>? visualPrompt = null) =>
        Card(EarTrainingChallengeType.Sequence, title, description, options, correctAnswer, sampleLayers, visualPrompt);

    /// <summary>Returns the four steps of a melody that goes up or down. The last two are one long note.</summary>
    public static int[] SelectMelodyDirection(bool goesUp, bool higher, int root) => Above(root, (goesUp, higher) switch
    {
        (true, true) => [4, 5, 7, 7],
        (true, false) => [0, 2, 4, 4],
        (false, true) => [7, 5, 4, 4],
        (false, false) => [4, 2, 0, 0],
    });

    /// <summary>Returns three notes for each of four chords, of which the last one resolves, or doesn't.</summary>
    public static int[][] MakeDirectionalCueMelodyTriplets(bool resolve, bool dominant7)
    {
        int[] cue = dominant7 ? [2, 4, 5] : [-1, 0, 2];
        return resolve ? [[0, 2, 4], [5, 4, 2], cue, [4, 2, 0]] : [[4, 2, 0], [2, 4, 5], [4, 2, 0], cue];
    }

    /// <summary>Transposes a melody to its key. Rests become a note that no bank has, and so stay silent.</summary>
    public static int[] Above(int root, IEnumerable<int> steps) =>
        [.. steps.Select(step => step == Rest ? 0 : step + root)];

    public static int RootOf(int key) => key + MiddleC;

    private static Flashcard<EarTrainingChallenge> Card(
        EarTrainingChallengeType type, string title, string description, IReadOnlyList<string> options,
        IReadOnlyList<string> correctAnswer, IReadOnlyList<SamplerSequence> sampleLayers,
        IReadOnlyList<string>? visualPrompt) => new(
            new(null, Sequences.AsValue(options)!, Sequences.AsValue(correctAnswer)!, Sequences.AsValue<string>([]),
                Sequences.AsValue(sampleLayers)!, description, type, Sequences.AsValue(visualPrompt)),
            "", title, "");
}
