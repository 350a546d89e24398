using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Makes the challenge of a day.</summary>
public interface IDailyChallengeGenerator
{
    DailyChallengeData GenerateNewChallenge(TirroModel model);

    bool ShouldGenerateNewChallenge(DailyChallengeData currentChallenge);
}

/// <summary>Counts towards it.</summary>
public interface IDailyChallengeManager
{
    /// <summary>Once the application is ready.</summary>
    void Initialize();

    void CheckAndGenerateNewChallenge();

    void ProgressChallenge(ChallengeType type, int amount, bool popUrlOnDismiss = false);

    /// <summary>False if there is nothing to claim.</summary>
    bool ClaimObjectiveReward(string objectiveId);

    /// <summary>None before the learner's own is known.</summary>
    IMutableObservable<DailyChallengeData>? GetChallengeObservable();
}
