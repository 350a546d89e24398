/*
 * Builds the whole course as topics in a fixed order. GetTopics sets up four builders that share
 * one arranger, turns each set of cards and its page into a topic through MakeTopic, and collects
 * the topics by name. The cards and their shuffling draw from one random generator, so moving,
 * adding or removing a topic can also change the cards of the topics after it. The words come from
 * a CourseTexts record, which also supplies the opening pages that GetOnboarding returns.
 */
using Tirro.EarTraining;

namespace ContentBuilder.Course;

using Card = Flashcard<EarTrainingChallenge>;

/// <summary>The texts of the course.</summary>
internal sealed record CourseTexts
{
    /// <summary>
    /// The title of such a text names its topic and begins the ids of its cards, so a new title
    /// also gives those cards new ids.
    /// </summary>
    public required ExplainerData UpOrDown { get; init; }
    public required ExplainerData MelodyAndChords { get; init; }
    public required ExplainerData ChordChanges { get; init; }
    public required ExplainerData UpsideDown { get; init; }
    public required ExplainerData MixedUp { get; init; }
    public required ExplainerData ChordalCues { get; init; }
    public required ExplainerData BuildUpChord { get; init; }
    public required ExplainerData NewEnding { get; init; }
    public required ExplainerData BuildUpAndWrap { get; init; }
    public required ExplainerData RecallAllChords { get; init; }
    public required ExplainerData ChordMaster { get; init; }
    public required string Recall5RandomCopy { get; init; }
    public required string Recall5Copy { get; init; }
    public required string Recall4Copy { get; init; }
    public required string Recall2Copy { get; init; }
    public required string Recall6Copy { get; init; }
    public required IReadOnlyList<ExplainerData> Onboarding { get; init; }
}

/// <summary>Creates the course: sixteen topics, from "higher or lower" to whole chord progressions.</summary>
internal sealed class CourseV3(CourseBanks banks, CourseTexts texts, Random random) : CourseGenerator(random)
{
    /// <summary>The threshold of topics that only vary a known one, and so open early.</summary>
    private const float Early = 0.25f;

    private const float Last = 0.6f;

    /// <summary>
    /// The keys C, F and G, as half tones above C. The first recall topic hands them to both its
    /// cards and its page, so that the two stay in step.
    /// </summary>
    private static readonly int[] FirstKeys = [0, 5, 7];

    private readonly Arranger _band = new(banks, random);

    /// <summary>A page for trying out the screens.</summary>
    public static IReadOnlyList<EarTrainingExplainer> DummyExplainer { get; } =
    [
        new([
            new(EarTrainingExplainerElementType.Header, "Header"),
            new(EarTrainingExplainerElementType.Text, "Test text"),
        ]),
    ];

    public override IReadOnlyDictionary<string, CourseTopic> GetTopics()
    {
        MelodyTopics melodies = new(_band, Random);
        CueTopics cues = new(_band, Random);
        CadenceTopics cadences = new(_band);
        RecallTopics recall = new(_band, Random);
        CourseTopic[] topics =
        [
            Make(melodies.UpOrDown, texts.UpOrDown),
            Make(melodies.ChordCompanion, texts.MelodyAndChords),
            Make(cues.ChordChanges(), texts.ChordChanges),
            MakeTopic(recall.RecallChordsRandom(2, ["", "m"], FirstKeys, [5]), [
                RecallExplainer.RecallChordsExplainer(_band, 5, texts.Recall5RandomCopy, "What is V?", FirstKeys)]),
            Make(cues.UpsideDown(), texts.UpsideDown, Early),
            Recall(5, texts.Recall5Copy),
            Make(cadences.MixedUp(), texts.MixedUp, Early),
            Make(cadences.ChordalCues(), texts.ChordalCues),
            Recall(4, texts.Recall4Copy),
            Make(cadences.BuildUpChord(), texts.BuildUpChord, Early),
            Recall(2, texts.Recall2Copy),
            Make(cadences.NewEnding(), texts.NewEnding, Early),
            Recall(6, texts.Recall6Copy),
            Make(cadences.BuildUpAndWrap(), texts.BuildUpAndWrap, Early),
            Make(recall.RecallChordsSimilar(2, 4, 5, 6), texts.RecallAllChords),
            Make(cadences.ChordMaster(), texts.ChordMaster, Last),
        ];
        // Keeps the order of insertion, which CourseWriter needs when it gives out the colours by
        // position.
        OrderedDictionary<string, CourseTopic> course = [];
        // Add throws if the name is already there, so no two topics may have pages with the same
        // title.
        foreach (var topic in topics)
            course.Add(topic.Name, topic);
        return course;

        CourseTopic Recall(int degree, string copy) => MakeTopic(
            recall.RecallChordsSimilar(degree), [RecallExplainer.RecallChordsExplainer(_band, degree, copy)]);
    }

    /// <summary>
    /// The pages are composed only when the result is enumerated, and anew each time.
    /// </summary>
    public override IEnumerable<EarTrainingExplainer> GetOnboarding() =>
        texts.Onboarding.Select(page => page.GetExplainer(_band));

    /// <summary>
    /// The page is composed before MakeTopic numbers and shuffles the cards, so random numbers
    /// drawn for it come before those of the shuffle.
    /// </summary>
    private CourseTopic Make(
        IEnumerable<Card> cards, ExplainerData explainer, float unlockThreshold = CourseTopic.DefaultThreshold) =>
        MakeTopic(cards, [explainer.GetExplainer(_band)], unlockThreshold);
}
