namespace Tirro.Streak;

/// <summary>The days on which the learner has played.</summary>
internal readonly record struct StreakPageViewModel(IReadOnlyCollection<DateTime> completionData);

/// <summary>The events of the pages for the daily goal and the reminders.</summary>
internal sealed class StreakPageSceneData
{
    /// <summary>Raised with the new goal once it is saved.</summary>
    public SceneEvent<int> OnDailyGoalsSet { get; init; } = new();

    /// <summary>Raised once the reminders are saved.</summary>
    public SceneEvent OnRemindersScheduled { get; init; } = new();
}

/// <summary>The common base of the views and contents of the pages for the streak, the daily goal and the
/// reminders.</summary>
internal abstract class StreakPageLink : ReactiveLink<StreakPageViewModel, StreakPageSceneData>;
