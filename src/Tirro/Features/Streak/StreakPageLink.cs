namespace Tirro.Rewards;

/// <summary>The model of the page: the days on which the learner has played.</summary>
internal readonly record struct StreakPageViewModel(IReadOnlyCollection<DateTime> completionData);

/// <summary>The events of the streak's pages.</summary>
internal sealed class StreakPageSceneData
{
    /// <summary>Raised with the new goal after it was saved.</summary>
    public SceneEvent<int> OnDailyGoalsSet { get; init; } = new();

    /// <summary>Raised after reminders were saved.</summary>
    public SceneEvent OnRemindersScheduled { get; init; } = new();
}

internal abstract class StreakPageLink : ReactiveLink<StreakPageViewModel, StreakPageSceneData>;
