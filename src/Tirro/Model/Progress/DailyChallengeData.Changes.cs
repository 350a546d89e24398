namespace Tirro.Model;

/// <summary>Each change is a copy with a new list.</summary>
public sealed partial record DailyChallengeData
{
    private const int MaxShortcuts = 3;

    /// <summary>What today's objectives are about, at most three.</summary>
    public List<ChallengeCategory> GetShortcutCategories() =>
        [.. Objectives.Select(static objective => objective.PrimaryCategory).Distinct().Take(MaxShortcuts)];

    public DailyChallengeData WithObjectives(List<DailyChallengeObjective> objectives) =>
        this with { Objectives = objectives };

    /// <summary>Two devices that did not hear of each other may each have begun the day, and then the profile has what
    /// both have made of it. For each chest there is one task: the one that has come further.</summary>
    public DailyChallengeData WithOneTaskForEachChest() => WithObjectives(
    [
        .. Objectives.GroupBy(static objective => objective.Tier).OrderBy(static chest => chest.Key)
            .Select(static chest => chest.MaxBy(static objective => objective.ProgressPercentage)!),
    ]);

    /// <summary>Sets how far an objective has come. With the last one the day is completed, too.</summary>
    public DailyChallengeData WithObjectiveProgress(string objectiveId, int progress)
    {
        var changed = WithObjectives([.. Objectives.Select(objective =>
            objective.Id == objectiveId ? objective.WithProgress(progress) : objective)]);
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

    /// <summary>A second completion on one day, which a new challenge after midnight brings, doesn't change the days in
    /// a row.</summary>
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

    /// <summary>The days in a row go on.</summary>
    public DailyChallengeData WithNewChallenge(DateTime date, List<DailyChallengeObjective> objectives) => this with
    {
        Objectives = objectives,
        ChallengeDate = date,
        IsCompleted = false,
        CompletionDate = default,
    };
}
