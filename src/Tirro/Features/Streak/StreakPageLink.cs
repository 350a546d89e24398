namespace Tirro.Rewards;

/// <summary>What the page shows: each day on which the learner has played.</summary>
internal readonly record struct StreakPageViewModel(IReadOnlyCollection<DateTime> completionData);

/// <summary>What the scene hears of the page, and of those for goals and reminders.</summary>
internal sealed class StreakPageSceneData
{
    /// <summary>With the new goal, once it is saved.</summary>
    public SceneEvent<int> OnDailyGoalsSet { get; init; } = new();

    /// <summary>Once they are kept.</summary>
    public SceneEvent OnRemindersScheduled { get; init; } = new();
}

internal abstract class StreakPageLink : ReactiveLink<StreakPageViewModel, StreakPageSceneData>;
