using System.Text.RegularExpressions;
using Orvo.Core.Extensions;
using Orvo.Core.Utility;
using Tirro.EarTraining;
using Random = System.Random;

namespace ContentBuilder.Course;

/// <summary>Makes a whole course, by the names of its topics and in their order.</summary>
internal abstract partial class CourseGenerator(Random random)
{
    protected Random Random => random;

    public abstract IReadOnlyDictionary<string, CourseTopic> GetTopics();

    /// <summary>The pages before the first exercise.</summary>
    public abstract IEnumerable<EarTrainingExplainer> GetOnboarding();

    /// <summary>The first header names the topic. Cards are numbered as they come, so that a learner's cards are found
    /// again in a course that was made again; then they are shuffled.</summary>
    protected CourseTopic MakeTopic(
        IEnumerable<Flashcard<EarTrainingChallenge>> challenges, IReadOnlyList<EarTrainingExplainer> explainers,
        float unlockThreshold = CourseTopic.DefaultThreshold)
    {
        var name = explainers.SelectMany(static explainer => explainer.Elements)
            .First(static element => element.Type == EarTrainingExplainerElementType.Header).Text ?? "";
        var key = WhiteSpace().Replace(name.ToSnakeCase(), "_");
        List<Flashcard<EarTrainingChallenge>> cards = [.. challenges.Distinct().Select((card, i) => card with
        {
            ID = $"{key}:{i}", Challenge = card.Challenge with { Id = $"{key}:{i}" },
        })];
        cards.Shuffle(random);
        FlashcardPool<EarTrainingChallenge> pool = new(name);
        foreach (var card in cards)
            pool.AddFlashcard(card);
        return new(name, pool, explainers, unlockThreshold);
    }

    [GeneratedRegex(@"\s+")]
    private static partial Regex WhiteSpace();
}
