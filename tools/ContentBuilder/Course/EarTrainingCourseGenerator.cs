/*
 * Makes single questions about chords from the chord names and samplers it is given, and remembers
 * them by id. Each public method that makes a question draws its music at random and passes it to
 * Keep, which numbers, stores and returns it. The pool methods call such a method repeatedly and
 * wrap the results as flashcards. Since all draws come from one generator and all ids from one
 * counter, the order of calls decides both the content and the id of a question.
 */
using Tirro.EarTraining;
using static Tirro.EarTraining.EarTrainingChallengeType;

namespace ContentBuilder.Course;

/// <summary>A chord degree, with the bass and melody notes that fit it.</summary>
internal sealed record BassMelodySample(
    string ChordDegree, IReadOnlyList<string> BassSamples, IReadOnlyList<string> MelodySamples);

/// <summary>Creates random questions about chords. It has no topics.</summary>
internal sealed class EarTrainingCourseGenerator(Random random) : CourseGenerator(random)
{
    private const int StepsOfDegreeCards = 4;

    private readonly Dictionary<string, EarTrainingChallenge> _generatedChallenges = [];
    private int _challengeCounter;

    /// <summary>The names of the chords, from low to high.</summary>
    public IReadOnlyList<string> ChordSet { get; init; } = [];

    /// <summary>
    /// Must not be empty when a question about degrees is made, and neither may the bass or melody
    /// notes of a sample that is drawn.
    /// </summary>
    public IReadOnlyList<BassMelodySample> BassMelodySamples { get; init; } = [];

    public required ISliceSampler ChordSampler { get; init; }

    public required ISliceSampler BassSampler { get; init; }

    public required ISliceSampler MelodySampler { get; init; }

    /// <summary>
    /// A live view: questions made later show up in it too.
    /// </summary>
    public IReadOnlyDictionary<string, EarTrainingChallenge> GeneratedChallenges => _generatedChallenges;

    public override IReadOnlyDictionary<string, CourseTopic> GetTopics() => new Dictionary<string, CourseTopic>();

    public override IEnumerable<EarTrainingExplainer> GetOnboarding() => [];

    /// <summary>
    /// Throws if no question with this id was made by this instance.
    /// </summary>
    public EarTrainingChallenge GetChallenge(string id) => _generatedChallenges[id];

    public EarTrainingChallenge FirstChordQuiz_GenerateChallenge(int optionsCount)
    {
        var options = DrawOptions(optionsCount);
        var first = Draw(0, options.Count);
        // With two or more options the offset is at least 1 and less than their number, so the
        // second chord differs from the first. With exactly two, the range is empty and Draw
        // returns 1, the other chord.
        var second = (first + Draw(1, options.Count - 1)) % options.Count;
        return Keep("ChordRecognition_", "Which chord played first?", Quiz, options, [options[first]],
            [new(ChordSampler, [options[first], options[second]])]);
    }

    public EarTrainingChallenge UpDownChordQuiz_GenerateChallenge()
    {
        var first = Draw(0, ChordSet.Count);
        // Given at least four chords, the two are two or more places apart, even after wrapping
        // round. Of seven chords, first 5 and offset 4 give 9 % 7 = 2, so the answer is "Down".
        var second = (first + Draw(2, ChordSet.Count - 2)) % ChordSet.Count;
        return Keep("UpDownChordRecognition_", "Does the progression go up or down?", Quiz, ["Up", "Down"],
            [second > first ? "Up" : "Down"], [new(ChordSampler, [ChordSet[first], ChordSet[second]])]);
    }

    public EarTrainingChallenge MajorMinorChordQuiz_GenerateChallenge()
    {
        var (first, last) = (Any(ChordSet), Any(ChordSet));
        // Only the last chord counts. A small m anywhere in its name makes it minor, so ChordSet
        // needs names such as "F#m" for minor chords and no m in the others.
        return Keep("MajorMinorChordRecognition_", "Is the last chord major or minor?", Quiz, ["Major", "Minor"],
            [last.Contains('m') ? "Minor" : "Major"], [new(ChordSampler, [first, last])]);
    }

    public EarTrainingChallenge BassMelodyDegreeSequence_GenerateChallenge(int sequenceLength)
    {
        List<string> degrees = [], bass = [], melody = [];
        for (var i = 0; i < sequenceLength; i++)
        {
            // Bass and melody are drawn from the same sample, so they fit the same degree, and the
            // three lists stay aligned step by step.
            var sample = Any(BassMelodySamples);
            bass.Add(Any(sample.BassSamples));
            melody.Add(Any(sample.MelodySamples));
            degrees.Add(sample.ChordDegree);
        }

        return Keep("BassMelodyDegreeQuiz_", "Recreate the chord progression", EarTrainingChallengeType.Sequence,
            [.. BassMelodySamples.Select(static sample => sample.ChordDegree)], degrees,
            [new(BassSampler, bass), new(MelodySampler, melody)], []);
    }

    /// <summary>Creates an introduction that plays the chords of another question.</summary>
    public EarTrainingChallenge ChordListen_GenerateIntroChallenge(EarTrainingChallenge chordsChallenge) => Keep(
        "ChordListen_Intro_", "Listen to every chord", Listen, chordsChallenge.Options, chordsChallenge.Options, []);

    public EarTrainingChallenge ChordSequence_GenerateChallenge(int optionsCount, int sequenceLength) =>
        ChordSequence_GenerateChallenge(DrawOptions(optionsCount), sequenceLength);

    /// <summary>
    /// Takes over the options of another question, so that both use the same chords.
    /// </summary>
    public EarTrainingChallenge ChordSequence_GenerateChallenge(
        EarTrainingChallenge chordsChallenge, int sequenceLength) =>
        ChordSequence_GenerateChallenge(chordsChallenge.Options, sequenceLength);

    public EarTrainingChallenge ChordSequence_GenerateChallenge(IReadOnlyList<string> options, int sequenceLength)
    {
        // Collected into an array because it is both the answer and the prompt; a lazy query would
        // draw new chords each time it is read. A chord may occur more than once.
        string[] chords = [.. Enumerable.Range(0, sequenceLength).Select(_ => Any(options))];
        return Keep("ChordSequence_", "What is the sequence of chords?", EarTrainingChallengeType.Sequence, options,
            chords, [new(ChordSampler, chords)], []);
    }

    public FlashcardPool<EarTrainingChallenge> GenerateChordDegreeFlashcardPool(int challengesCount) =>
        Pool("Chord Degree", challengesCount, () => BassMelodyDegreeSequence_GenerateChallenge(StepsOfDegreeCards));

    public FlashcardPool<EarTrainingChallenge> GenerateMajorMinorFlashcardPool(int challengesCount) =>
        Pool("Major/Minor", challengesCount, MajorMinorChordQuiz_GenerateChallenge);

    public FlashcardPool<EarTrainingChallenge> GenerateUpDownFlashcardPool(int challengesCount) =>
        Pool("Up/Down", challengesCount, UpDownChordQuiz_GenerateChallenge);

    /// <summary>
    /// Calls make once for each card, and gives the card the id of its question. A count of zero
    /// gives an empty pool.
    /// </summary>
    private static FlashcardPool<EarTrainingChallenge> Pool(string name, int count, Func<EarTrainingChallenge> make)
    {
        FlashcardPool<EarTrainingChallenge> pool = new(name);
        for (var i = 0; i < count; i++)
        {
            var challenge = make();
            pool.AddFlashcard(new(challenge, challenge.Id ?? "", name, ""));
        }

        return pool;
    }

    /// <summary>Returns a random number, or the lower bound if the range is empty.</summary>
    private int Draw(int from, int to) => to <= from ? from : Random.Next(from, to);

    /// <summary>
    /// Throws on an empty list, as Draw then returns 0 and there is no such element.
    /// </summary>
    private T Any<T>(IReadOnlyList<T> from) => from[Draw(0, from.Count)];

    private List<string> DrawOptions(int count)
    {
        // A new list, so that removing names leaves ChordSet alone. Without repeated names, each
        // removal rules out a second draw of the same chord. Asking for more options than there
        // are different names throws.
        var rest = ChordSet.Distinct().ToList();
        List<string> options = [];
        for (var i = 0; i < count; i++)
        {
            options.Add(Any(rest));
            rest.Remove(options[^1]);
        }

        return options;
    }

    private EarTrainingChallenge Keep(
        string kind, string description, EarTrainingChallengeType type, IReadOnlyList<string> options,
        IReadOnlyList<string> correctAnswer, IReadOnlyList<SamplerSequence> prompt,
        IReadOnlyList<string>? answer = null)
    {
        // The counter runs on across all kinds, so ids are unique but have gaps within a kind:
        // "ChordSequence_0" may be followed by "UpDownChordRecognition_1".
        var id = $"{kind}{_challengeCounter++}";
        return _generatedChallenges[id] = new(id, options, correctAnswer, answer, prompt, description, type, null);
    }
}
