using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Draws the challenge of a day.</summary>
public interface IDailyChallengeGenerator
{
    DailyChallengeData GenerateNewChallenge(TirroModel model);

    bool ShouldGenerateNewChallenge(DailyChallengeData currentChallenge);
}

/// <summary>Keeps today's challenge, and counts progress towards it.</summary>
public interface IDailyChallengeManager
{
    /// <summary>Loads the challenge. Call it once the application is ready.</summary>
    void Initialize();

    void CheckAndGenerateNewChallenge();

    void ProgressChallenge(ChallengeType type, int amount, bool popUrlOnDismiss = false);

    /// <summary>Returns false if the chest isn't full, or was claimed already.</summary>
    bool ClaimObjectiveReward(string objectiveId);

    /// <summary>Null until the learner's profile is loaded.</summary>
    IMutableObservable<DailyChallengeData>? GetChallengeObservable();
}
