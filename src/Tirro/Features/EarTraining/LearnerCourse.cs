using Tirro.Model;

namespace Tirro.EarTraining;

using Card = Flashcard<EarTrainingChallenge>;

/// <summary>The course together with the learner's results, which decide what is asked next.</summary>
internal sealed class LearnerCourse(IReadOnlyList<DocumentTopic> topics)
{
    /// <summary>How much a card's share of right answers counts when cards are selected. Those with a low share come
    /// first.</summary>
    private const int RateWeight = 300;
    /// <summary>How much chance counts when cards are selected.</summary>
    private const int ChanceWeight = 100;

    /// <summary>Topics with a lower weight are shown as locked.</summary>
    private const float MinUnlockedWeight = 0.01f;

    public IReadOnlyList<DocumentTopic> Topics { get; } = topics;

    /// <summary>The number of topics that were known once. They stay passed when the learner gets some of their
    /// questions wrong later, and are only asked more often.</summary>
    public int PassedTopics { get; set; }

    /// <summary>1 for a new learner. Each topic that is known or was known once adds 1, and the next one adds its
    /// progress.</summary>
    public float Level
    {
        get
        {
            var level = 1f;
            foreach (var (i, (topic, _)) in Topics.Index())
            {
                var mastery = topic.Pool.CalculateMastery();
                if (i >= PassedTopics && mastery < topic.UnlockThreshold)
                    return level + mastery / topic.UnlockThreshold;
                level++;
            }

            return level;
        }
    }

    private static SeededRandom Random => Stage.Running.Random;

    /// <summary>Returns the weight of a topic in the selection. It is 0 until the learner knows the earlier topics, and
    /// low once they know the topic itself.</summary>
    public static float CalculateTopicProbability(
        float previousTopicMastery, float topicMastery, float unlockThreshold) =>
        // The full weight up to a progress of 0.55, and 0.1 for a topic that is known.
        previousTopicMastery < unlockThreshold ? 0 : Math.Clamp(2.1f - 2 * Math.Min(topicMastery, 1), 0, 1);

    public CourseTopic? Find(string topic) => Topics.FirstOrDefault(other => other.Topic.Name == topic)?.Topic;

    public Colour ColourOf(string topic) =>
        Topics.FirstOrDefault(other => other.Topic.Name == topic)?.Colour ?? Theme.Colour("violet/400");

    public Card? FindCard(string id) =>
        Topics.Select(topic => topic.Topic.Pool.GetFlashcard(id)).FirstOrDefault(static card => card is not null);

    public float GetTopicMastery(string topic) => Find(topic)?.Pool.CalculateMastery() ?? 0;

    /// <summary>Takes the level and the results of all cards from the learner's model. Cards that aren't in it have no
    /// results.</summary>
    public void ReadFlashcardsMasteryData(EarTrainingProgress progress)
    {
        // After two devices were used offline, the profile has the passed topics of both, but the level of only one.
        PassedTopics = Math.Max(
            (int)progress.Level - 1,
            Topics.TakeWhile(topic => progress.Progress.ContainsKey(topic.Topic.Name)).Count());
        foreach (var pool in Topics.Select(static topic => topic.Topic.Pool))
        {
            Log.Message($"ReadFlashcardsMasteryData pool={pool.Name} progress count={progress.Flashcards.Count}");
            pool.ResetFlashcardsMastery();
            foreach (var card in progress.Flashcards.Values)
                pool.UpdateFlashcardMastery(card);
        }
    }

    /// <summary>Returns the progress with the current level, and an entry for each passed topic.</summary>
    public EarTrainingProgress WithLevel(EarTrainingProgress progress) => progress with
    {
        Level = Level,
        Progress = Topics.Take(PassedTopics).Select(static topic => topic.Topic.Name).Aggregate(
            progress.Progress, static (passed, name) => passed.ContainsKey(name) ? passed
                : passed.Assoc(name, new() { Name = name, Progress = 1, Unlocked = true })),
    };

    /// <summary>Returns the level at which a topic opens, or <see cref="EarTrainingTopic.AlwaysOpen"/>.</summary>
    public int LockedUntil(int topicIndex)
    {
        var previousMastery = topicIndex <= PassedTopics ? 1 : Topics[topicIndex - 1].Topic.Pool.CalculateMastery();
        var (course, _) = Topics[topicIndex];
        var weight = CalculateTopicProbability(
            previousMastery, course.Pool.CalculateMastery(), course.UnlockThreshold);
        return weight < MinUnlockedWeight
            ? topicIndex + 1 : EarTrainingTopic.AlwaysOpen;
    }

    /// <summary>Selects cards at random, with a preference for weak topics and for cards with bad results.</summary>
    public (IReadOnlyList<string> Topics, IReadOnlyList<Card> Cards) SelectTopicsAndFlashcards_Weighted(
        int flashcardsCount, int maxTopics)
    {
        var candidates = GetTopicWeights().OrderByDescending(static topic => topic.Weight)
            .ThenBy(static topic => topic.Impressions).Take(maxTopics).ToArray();
        var sum = candidates.Sum(static topic => topic.Weight);
        for (var i = 0; i < flashcardsCount; i++)
        {
            var threshold = Random.NextFraction * sum;
            var total = 0f;
            if (candidates.FirstOrDefault(topic => threshold < (total += topic.Weight)) is { } topic)
                topic.Occurrences++;
        }

        return (
            [.. candidates.Where(static topic => topic.Occurrences > 0)
                .OrderByDescending(static topic => topic.Occurrences).Select(static topic => topic.Course.Name)],
            [.. candidates.SelectMany(static topic => topic.Course.Pool.AllCards
                .OrderBy(static card => card.CorrectRate * RateWeight + Random.NextInt(0, ChanceWeight))
                .Take(topic.Occurrences)).OrderBy(static _ => Random.NextFraction)]);
    }

    /// <summary>Selects the weakest topics, and the first cards of each, with the topics in turn.</summary>
    public (IReadOnlyList<string> Topics, IReadOnlyList<Card> Cards) SelectTopicsAndFlashcards(
        int topicsCount, int flashcardsPerTopicCount)
    {
        var weakest = Topics.Select(static topic => topic.Topic.Pool).OrderBy(static pool => pool.CalculateMastery())
            .Take(topicsCount).ToArray();
        return (
            [.. weakest.Select(static pool => pool.Name)],
            [.. weakest.SelectMany(pool => pool.AllCards.Take(flashcardsPerTopicCount).Index())
                .OrderBy(static card => card.Index).Select(static card => card.Item)]);
    }

    /// <summary>Returns the cards of a topic with the lowest shares of right answers.</summary>
    public IReadOnlyList<Card> FindWeakest(string topic, int count) =>
        [.. (Find(topic)?.Pool.AllCards ?? []).OrderBy(static card => card.CorrectRate)
            .ThenBy(static _ => Random.NextFraction).Take(count)];

    private IEnumerable<TopicWeight> GetTopicWeights()
    {
        var minMastery = 1f;
        foreach (var (i, (course, _)) in Topics.Index())
        {
            var mastery = course.Pool.CalculateMastery();
            yield return new(
                course, CalculateTopicProbability(minMastery, mastery, course.UnlockThreshold),
                course.Pool.AllCards.Sum(static card => card.Views));
            if (i >= PassedTopics)
                minMastery = Math.Min(minMastery, mastery);
        }
    }

    /// <summary>A topic, its weight in the selection, and how often its cards were shown.</summary>
    private sealed record TopicWeight(CourseTopic Course, float Weight, int Impressions)
    {
        /// <summary>The number of cards to take from the topic.</summary>
        public int Occurrences { get; set; }
    }
}
