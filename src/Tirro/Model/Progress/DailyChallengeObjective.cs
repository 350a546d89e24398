using Orvo.Core.Utility;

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

    /// <summary>The beginning of <see cref="GetRewardUrl"/>.</summary>
    public const string RewardUrlPrefix = "challenge/?day=";

    /// <summary>The day for which the objective was created, in local time. The default date if it isn't
    /// known.</summary>
    public DateTime Day { get; init; }

    /// <summary>How much of the progress was made in each run of the program, as JSON. With it, the progress of two
    /// devices without a network can be added up, and nothing counts twice.</summary>
    public string Shares { get; init; } = "";

    /// <summary>The progress from 0 to 1.</summary>
    public float ProgressPercentage => TargetValue < 1 ? 0 : (float)CurrentProgress / TargetValue;

    public DailyChallengeObjective WithProgress(int progress) =>
        this with { CurrentProgress = Math.Min(progress, TargetValue), IsCompleted = progress >= TargetValue };

    public DailyChallengeObjective WithCompleted(bool completed) => this with { IsCompleted = completed };

    /// <summary>The URL under which the reward is recorded. It is the same on all of the learner's devices, so that a
    /// chest that was opened on two of them counts once.</summary>
    public string GetRewardUrl() => $"{RewardUrlPrefix}{ActivityUrl.FormatDay(Day)}&tier={Tier}";

    /// <summary>Sets the progress, and records the difference as made in this run.</summary>
    public DailyChallengeObjective WithOwnProgress(int progress)
    {
        var changed = WithProgress(progress);
        var shares = GetShares();
        var run = $"{Id} {Stage.GetState<Run>().Id}";
        shares[run] = shares.GetValueOrDefault(run) + changed.CurrentProgress - CurrentProgress;
        return changed.WithShares(shares);
    }

    /// <summary>Adds the progress that was made towards the same objective on another device.</summary>
    public DailyChallengeObjective Join(DailyChallengeObjective other)
    {
        var shares = GetShares();
        foreach (var (run, progress) in other.GetShares())
            shares[run] = Math.Max(shares.GetValueOrDefault(run), progress);
        return (WithProgress(shares.Values.Sum()) with { IsClaimed = IsClaimed || other.IsClaimed }).WithShares(shares);
    }

    private DailyChallengeObjective WithShares(Dictionary<string, int> shares) => this with
    {
        Shares = shares.Select(static share => KeyValuePair.Create(share.Key, (JsonNode)share.Value)).ToJsonObject()
            .ToJson(),
    };

    /// <summary>The progress of each run. What isn't recorded as made in a run counts as one more.</summary>
    private Dictionary<string, int> GetShares()
    {
        var shares = Shares.Length == 0 ? []
            : JsonNode.Parse(Shares).Members.ToDictionary(static share => share.Key, static share => share.Value.AsInt);
        if (CurrentProgress - shares.Values.Sum() is var rest and > 0)
            shares[Id] = shares.GetValueOrDefault(Id) + rest;
        return shares;
    }

    /// <summary>Identifies this run of the program.</summary>
    private sealed class Run
    {
        public string Id { get; } = UniqueIdentifier.Generate();
    }
}
