using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// Makes the challenge of a day.
public interface IDailyChallengeGenerator
{
    DailyChallengeData GenerateNewChallenge(TirroModel model);

    bool ShouldGenerateNewChallenge(DailyChallengeData currentChallenge);
}

/// Counts towards it.
public interface IDailyChallengeManager
{
    /// Once the application is ready.
    void Initialize();

    void CheckAndGenerateNewChallenge();

    void ProgressChallenge(ChallengeType type, int amount, bool popUrlOnDismiss = false);

    /// False if there is nothing to claim.
    bool ClaimObjectiveReward(string objectiveId);

    /// None before the learner's own is known.
    IMutableObservable<DailyChallengeData>? GetChallengeObservable();
}
