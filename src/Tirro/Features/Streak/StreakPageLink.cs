namespace Tirro.Rewards;

internal readonly record struct StreakPageViewModel(IReadOnlyCollection<DateTime> completionData);

internal sealed class StreakPageSceneData
{
    /// <summary>Raised with the new goal once it is saved.</summary>
    public SceneEvent<int> OnDailyGoalsSet { get; init; } = new();

    /// <summary>Raised once the reminders are saved.</summary>
    public SceneEvent OnRemindersScheduled { get; init; } = new();
}

internal abstract class StreakPageLink : ReactiveLink<StreakPageViewModel, StreakPageSceneData>;
