using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Creates the challenge of a day.</summary>
public interface IDailyChallengeGenerator
{
    DailyChallengeData GenerateNewChallenge(TirroModel model);

    bool ShouldGenerateNewChallenge(DailyChallengeData currentChallenge);
}

/// <summary>Counts progress towards the day's challenge.</summary>
public interface IDailyChallengeManager
{
    /// <summary>Starts the challenge once the application is ready.</summary>
    void Initialize();

    void CheckAndGenerateNewChallenge();

    void ProgressChallenge(ChallengeType type, int amount, bool popUrlOnDismiss = false);

    /// <summary>False if there is nothing to claim.</summary>
    bool ClaimObjectiveReward(string objectiveId);

    /// <summary>The challenge, or null until the learner's model is loaded.</summary>
    IMutableObservable<DailyChallengeData>? GetChallengeObservable();
}
