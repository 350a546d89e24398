using Orvo.Core.Utility;
using Tirro.Model;

namespace Tirro.Challenge;

/// <summary>An objective that can be chosen for a day. For activities that are measured in time, the target is in
/// seconds.</summary>
public sealed record ChallengeTemplate(
    string Title, string Description, ChallengeType Type, ChallengeCategory PrimaryCategory, int TargetValue,
    RewardType RewardType, int RewardAmount)
{
    public DailyChallengeObjective ToObjective(ChallengeTier tier) => new(
        UniqueIdentifier.Generate(), Type, tier, PrimaryCategory, Title, Description, TargetValue, 0, false, false,
        RewardType, RewardAmount)
    {
        Day = Stage.Running.Clock.LocalNow.Date,
    };
}
