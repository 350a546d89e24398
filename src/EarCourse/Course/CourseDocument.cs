using Orvo.Core.Extensions;

namespace Tirro.EarTraining;

/// <summary>A topic as the document has it.</summary>
internal sealed record DocumentTopic(CourseTopic Course, Colour Color);

/// <summary>The course as a file: one member for each topic, in their order.</summary>
internal static class CourseDocument
{
    private const string Color = "Color", Threshold = "UnlockThreshold";
    private const string Challenges = "Challenges", Explainers = "Explainers";

    /// <summary>Light, and different each time.</summary>
    public static Colour RandomColour(Random random) => Colour.FromHsv(random.NextSingle(), 0.25f, 1);

    public static JsonNode Write(IEnumerable<DocumentTopic> topics) =>
        JsonNode.Object(topics.Select(static topic => (topic.Course.Name, Write(topic))));

    /// <summary>The samplers that it names have to be registered. Every answered card goes back into its pool, and to
    /// the one who asks.</summary>
    public static IEnumerable<DocumentTopic> Read(
        JsonNode document, Action<Flashcard<EarTrainingChallenge>> answered) =>
        document.Members.Select(topic => Read(topic.Key, topic.Value, answered));

    private static JsonNode Write(DocumentTopic topic) => JsonNode.Object(
        (Challenges, JsonNode.Object(
            topic.Course.Pool.AllCards.Select(static card => (card.ID, card.Challenge.ToJson())))),
        (Explainers, topic.Course.Explainers.Select(static explainer => explainer.ToJson()).ToJsonArray()),
        (Color, topic.Color.ToHexString()), (Threshold, topic.Course.UnlockThreshold));

    private static DocumentTopic Read(string name, JsonNode json, Action<Flashcard<EarTrainingChallenge>> answered)
    {
        FlashcardPool<EarTrainingChallenge> pool = new(name);
        // In an older form a topic is nothing but its challenges.
        var isPlain = new[] { Color, Threshold, Challenges, Explainers }.All(member => !json.Has(member));
        foreach (var (id, challenge) in (isPlain ? json : json[Challenges]).Members)
            pool.AddFlashcard(new(EarTrainingChallenge.FromJson(id, challenge), id, "Chord Degree", ""));
        pool.HearAnswers(answered);
        return new(
            new(name, pool, [.. json[Explainers].Items.Select(EarTrainingExplainer.FromJson)],
                json.Has(Threshold) ? json[Threshold].AsFloat : CourseTopic.DefaultThreshold),
            json.Has(Color) ? ColorExtensions.FromHexString(json[Color].AsText) : RandomColour(Random.Shared));
    }
}
