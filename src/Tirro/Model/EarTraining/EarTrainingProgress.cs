using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>The learner's progress in ear training.</summary>
[GenerateCursors]
public sealed record EarTrainingProgress
{
    /// <summary>1 for a new learner, and 1 more for each topic that they know. The fraction is the progress in the next
    /// topic.</summary>
    [Persist(UserProfile, "tirro.model.eartraining/level")]
    public float Level { get; init; } = 1;

    /// <summary>The number of completed sessions.</summary>
    [Persist(UserProfile, "tirro.model.eartraining/session_count")]
    public int SessionCount { get; init; }

    [Persist(UserProfile, "tirro.model.eartraining/onboarding_completed")]
    public bool OnboardingCompleted { get; init; }

    /// <summary>The topics that the learner knows or has known once, by their names.</summary>
    [Persist(
        UserProfile, "tirro.model.eartraining/progress",
        typeof(PersistentTrie<string, EarTrainingTopicProgressData>), splitSubKeys: true)]
    public IAssocable<string, EarTrainingTopicProgressData> Progress { get; init; } =
        new PersistentTrie<string, EarTrainingTopicProgressData>();

    /// <summary>How well the learner knows each flashcard, by its id.</summary>
    [Persist(
        UserProfile, "tirro.model.eartraining/flashcards",
        typeof(PersistentTrie<string, EarTrainingFlashcardMasteryData>), splitSubKeys: true)]
    public IAssocable<string, EarTrainingFlashcardMasteryData> Flashcards { get; init; } =
        new PersistentTrie<string, EarTrainingFlashcardMasteryData>();
}
