using System.Text.RegularExpressions;
using Orvo.Core.Extensions;
using Orvo.Core.Utility;
using Tirro.EarTraining;
using Random = System.Random;

namespace ContentBuilder.Course;

/// <summary>Creates a course of several topics.</summary>
internal abstract partial class CourseGenerator(Random random)
{
    protected Random Random => random;

    public abstract IReadOnlyDictionary<string, CourseTopic> GetTopics();

    /// <summary>Returns the pages that are shown before the first exercise.</summary>
    public abstract IEnumerable<EarTrainingExplainer> GetOnboarding();

    /// <summary>Creates a topic, which is named after the first header. Its cards are numbered before they are
    /// shuffled, so that they have the same ids when the course is created again.</summary>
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
