namespace Tirro.Rewards;

/// <summary>The days on which the learner has played.</summary>
internal readonly record struct StreakPageViewModel(IReadOnlyCollection<DateTime> completionData);

internal sealed class StreakPageSceneData
{
    /// <summary>Raised with the new goal once it is saved.</summary>
    public SceneEvent<int> OnDailyGoalsSet { get; init; } = new();

    /// <summary>Raised once the reminders are saved.</summary>
    public SceneEvent OnRemindersScheduled { get; init; } = new();
}

/// <summary>Joins the two parts of the streak, goal and reminder pages: the view finds the days, and the content shows
/// the page.</summary>
internal abstract class StreakPageLink : ReactiveLink<StreakPageViewModel, StreakPageSceneData>;
