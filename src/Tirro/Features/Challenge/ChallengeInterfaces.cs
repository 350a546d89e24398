using Tirro.Model;

namespace Tirro.Challenge;

/// <summary>Puts a day's challenge together from random objectives.</summary>
public interface IDailyChallengeGenerator
{
    DailyChallengeData GenerateNewChallenge(TirroModel model);

    bool ShouldGenerateNewChallenge(DailyChallengeData currentChallenge);

    /// <summary>Returns today's objectives, with others in place of those that the learner can't reach any
    /// more.</summary>
    List<DailyChallengeObjective> ReplaceImpossibleObjectives(TirroModel model);
}

/// <summary>Keeps today's challenge, and counts progress towards it. A challenge has three objectives. Each one that is
/// completed fills a chest, which the learner opens for XP.</summary>
public interface IDailyChallengeManager
{
    /// <summary>Loads the challenge. Call it once the application is ready.</summary>
    void Initialize();

    /// <summary>Replaces the challenge if it isn't today's.</summary>
    void CheckAndGenerateNewChallenge();

    /// <summary>Adds progress to the first open objective of this type.</summary>
    /// <param name="amount">The number of activities, seconds or XP, depending on the type.</param>
    /// <param name="popUrlOnDismiss">Whether to show the chests at once, and to leave the current page after
    /// that.</param>
    void ProgressChallenge(ChallengeType type, int amount, bool popUrlOnDismiss = false);

    /// <summary>Marks the chest of an objective as opened. Returns false if it isn't full, or was opened
    /// before.</summary>
    bool ClaimObjectiveReward(string objectiveId);

    /// <summary>Returns today's challenge, or null until the learner's profile is loaded.</summary>
    IMutableObservable<DailyChallengeData>? GetChallengeObservable();
}
