using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>The challenge of one day. All dates are in local time, and the default date means that there is
/// none.</summary>
[GenerateCursors]
public sealed partial record DailyChallengeData
{
    [Persist(UserProfile, "tirro.model.daily_challenge/current_challenge_date")]
    public DateTime ChallengeDate { get; init; } = Today;

    [Persist(UserProfile, "tirro.model.daily_challenge/objectives")]
    public List<DailyChallengeObjective> Objectives { get; init; } = [];

    [Persist(UserProfile, "tirro.model.daily_challenge/is_completed")]
    public bool IsCompleted { get; init; }

    [Persist(UserProfile, "tirro.model.daily_challenge/completion_date")]
    public DateTime CompletionDate { get; init; }

    /// <summary>The number of days in a row on which the challenge was completed.</summary>
    [Persist(UserProfile, "tirro.model.daily_challenge/streak_count")]
    public int StreakCount { get; init; }

    [Persist(UserProfile, "tirro.model.daily_challenge/last_completion_date")]
    public DateTime LastCompletionDate { get; init; }

    /// <summary>Whether the explanation of the shortcuts is shown.</summary>
    [Persist(UserProfile, "tirro.model.daily_challenge/show_shortcut_info")]
    public bool ShowShortcutInfo { get; init; } = true;

    /// <summary>Whether the challenge is of an earlier day, or was created while the clock was wrong. A challenge of
    /// tomorrow is valid, since a flight over the date line can lead back into yesterday.</summary>
    public bool IsExpired => ChallengeDate.Date < Today || ChallengeDate.Date > Today.AddDays(1);

    public bool ShouldGenerateNew => IsExpired || Objectives.Count == 0;

    public int CompletedObjectivesCount => Objectives.Count(static objective => objective.IsCompleted);

    public bool HasCompletionDate => CompletionDate != default;

    public bool HasLastCompletionDate => LastCompletionDate != default;

    private static DateTime Today => Stage.Running.Clock.LocalNow.Date;
}
