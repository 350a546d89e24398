namespace Tirro.Model;

/// <summary>What the learner gets for an objective of the daily challenge.</summary>
public enum RewardType
{
    Xp,
    None,
}

/// <summary>One of the objectives of a daily challenge.</summary>
public sealed record DailyChallengeObjective(
    string Id, ChallengeType Type, ChallengeTier Tier, ChallengeCategory PrimaryCategory, string Title,
    string Description, int TargetValue, int CurrentProgress, bool IsCompleted, bool IsClaimed,
    RewardType rewardType, int rewardAmount)
{
    public DailyChallengeObjective() : this(
        "", ChallengeType.CompleteNextLessons, ChallengeTier.Bronze, ChallengeCategory.Chords, "", "",
        0, 0, false, false, RewardType.None, 0)
    { }

    /// <summary>The progress from 0 to 1.</summary>
    public float ProgressPercentage => TargetValue < 1 ? 0 : (float)CurrentProgress / TargetValue;

    public DailyChallengeObjective WithProgress(int progress) =>
        this with { CurrentProgress = Math.Min(progress, TargetValue), IsCompleted = progress >= TargetValue };

    public DailyChallengeObjective WithCompleted(bool completed) => this with { IsCompleted = completed };
}
