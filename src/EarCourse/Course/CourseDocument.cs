using Orvo.Core.Extensions;

namespace Tirro.EarTraining;

/// <summary>A topic of the course with its colour, as it is stored in the course document.</summary>
internal sealed record DocumentTopic(CourseTopic Topic, Colour Colour);

/// <summary>Reads and writes the course document, which has one member for each topic, in their order.</summary>
internal static class CourseDocument
{
    private const string ColourKey = "Color";
    private const string ThresholdKey = "UnlockThreshold";
    private const string ChallengesKey = "Challenges";
    private const string ExplainersKey = "Explainers";

    /// <summary>Returns a random light colour.</summary>
    public static Colour RandomColour(Random random) => Colour.FromHsv(random.NextSingle(), 0.25f, 1);

    public static JsonNode ExportCourse(IEnumerable<DocumentTopic> topics) =>
        JsonNode.Object(topics.Select(static topic => (topic.Topic.Name, ExportCourseTopic(topic))));

    public static JsonNode ExportCourseTopic(DocumentTopic topic) => JsonNode.Object(
        (ChallengesKey, ExportFlashcardPool(topic.Topic.Pool)),
        (ExplainersKey, topic.Topic.Explainers.Select(static explainer => explainer.ToJson()).ToJsonArray()),
        (ColourKey, topic.Colour.ToHexString()), (ThresholdKey, topic.Topic.UnlockThreshold));

    /// <summary>Reads the topics of the course. The samplers that the document names have to be registered before. Each
    /// answered card returns to its pool, and is passed to <paramref name="answered"/>.</summary>
    public static IEnumerable<DocumentTopic> LoadCourse(
        JsonNode document, Action<Flashcard<EarTrainingChallenge>> answered) =>
        document.Members.Select(topic => LoadTopic(topic.Key, topic.Value, answered));

    private static JsonNode ExportFlashcardPool(FlashcardPool<EarTrainingChallenge> pool) =>
        JsonNode.Object(pool.AllCards.Select(static card => (card.ID, card.Challenge.ToJson())));

    private static DocumentTopic LoadTopic(
        string name, JsonNode json, Action<Flashcard<EarTrainingChallenge>> answered)
    {
        // In an older format a topic has only its challenges.
        var isPlain = new[] { ColourKey, ThresholdKey, ChallengesKey, ExplainersKey }.All(member => !json.Has(member));
        var pool = LoadFlashcardPool(name, isPlain ? json : json[ChallengesKey]);
        pool.SubscribeToAnswers(answered);
        return new(
            new(name, pool, LoadTopicExplainers(json[ExplainersKey]),
                json.Has(ThresholdKey) ? json[ThresholdKey].AsFloat : CourseTopic.DefaultThreshold),
            json.Has(ColourKey) ? ColorExtensions.FromHexString(json[ColourKey].AsText) : RandomColour(Random.Shared));
    }

    private static FlashcardPool<EarTrainingChallenge> LoadFlashcardPool(string name, JsonNode challenges)
    {
        FlashcardPool<EarTrainingChallenge> pool = new(name);
        foreach (var (id, challenge) in challenges.Members)
            pool.AddFlashcard(new(EarTrainingChallenge.FromJson(id, challenge), id, "Chord Degree", ""));
        return pool;
    }

    private static EarTrainingExplainer[] LoadTopicExplainers(JsonNode explainers) =>
        [.. explainers.Items.Select(EarTrainingExplainer.FromJson)];
}
