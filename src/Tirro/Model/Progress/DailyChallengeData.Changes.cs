namespace Tirro.Model;

// Changes of the challenge. Each returns a copy with a new list.
public sealed partial record DailyChallengeData
{
    private const int MaxShortcuts = 3;

    /// <summary>The categories of today's objectives, at most three.</summary>
    public List<ChallengeCategory> GetShortcutCategories() =>
        [.. Objectives.Select(static objective => objective.PrimaryCategory).Distinct().Take(MaxShortcuts)];

    public DailyChallengeData WithObjectives(List<DailyChallengeObjective> objectives) =>
        this with { Objectives = objectives };

    /// <summary>Keeps one objective of each tier. There may be more if two devices were used without a network, and
    /// their profiles were merged. If both had the same objective, their progress is added up. Otherwise the one with
    /// the most progress is kept. Objectives of an earlier day go, unless they are full and weren't opened. These come
    /// after today's until they are paid out.</summary>
    public DailyChallengeData WithOneObjectivePerTier()
    {
        var day = Objectives.Select(GetDay).Where(static day => day <= Today.AddDays(1)).DefaultIfEmpty(ChallengeDate)
            .Max();
        var joined = Objectives.OrderByDescending(static objective => objective.ProgressPercentage)
            .GroupBy(objective => (objective.Tier, objective.Type, objective.TargetValue, Day: GetDay(objective)))
            .Select(static same => same.Aggregate(static (joined, other) => joined.Join(other))).ToArray();
        var merged = this with { ChallengeDate = day };
        return merged.WithObjectives(
        [
            .. joined.Where(objective => GetDay(objective) == day)
                .GroupBy(static objective => objective.Tier).OrderBy(static tier => tier.Key)
                .Select(static tier => tier.MaxBy(static objective => objective.ProgressPercentage)!),
            .. joined.Where(merged.IsLeftOver),
        ]);
    }

    /// <summary>Whether an objective is left over from another day, since its chest is full and wasn't
    /// opened.</summary>
    public bool IsLeftOver(DailyChallengeObjective objective) =>
        objective is { IsCompleted: true, IsClaimed: false } && GetDay(objective) != ChallengeDate;

    /// <summary>Sets the progress of an objective. When all objectives are completed, so is the challenge.</summary>
    public DailyChallengeData WithObjectiveProgress(string objectiveId, int progress)
    {
        var changed = WithObjectives([.. Objectives.Select(objective =>
            objective.Id == objectiveId ? objective.WithOwnProgress(progress) : objective)]);
        if (!changed.Objectives.TrueForAll(static objective => objective.IsCompleted))
            return changed with { IsCompleted = false };
        return changed with
        {
            IsCompleted = true,
            CompletionDate = IsCompleted ? CompletionDate : Stage.Running.Clock.LocalNow.DateTime,
            StreakCount = CalculateNewStreakCount(true),
            LastCompletionDate = Today,
        };
    }

    /// <summary>Returns how many days in a row the challenge was completed, with today if it is completed now. A second
    /// challenge on the same day, as after a change of the time zone, doesn't count.</summary>
    public int CalculateNewStreakCount(bool newIsCompleted)
    {
        if (!newIsCompleted)
            return StreakCount;
        if (LastCompletionDate.Date == Today)
            return Math.Max(1, StreakCount);
        if (HasLastCompletionDate && LastCompletionDate.Date == Today.AddDays(-1))
            return StreakCount + 1;
        return 1;
    }

    public DailyChallengeData WithIsClaimed(string objectiveId, bool claimStatus) =>
        WithObjectives([.. Objectives.Select(objective =>
            objective.Id == objectiveId ? objective with { IsClaimed = claimStatus } : objective)]);

    /// <summary>Replaces the challenge by a new one. The number of days in a row is kept.</summary>
    public DailyChallengeData WithNewChallenge(DateTime date, List<DailyChallengeObjective> objectives) => this with
    {
        Objectives = objectives,
        ChallengeDate = date,
        IsCompleted = false,
        CompletionDate = default,
    };

    private DateTime GetDay(DailyChallengeObjective objective) =>
        objective.Day == default ? ChallengeDate : objective.Day;
}
