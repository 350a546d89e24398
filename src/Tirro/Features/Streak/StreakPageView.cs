using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Rewards;

using Orvo.Core;

/// <summary>The pages for the streak, the daily goal and the reminders, and their addresses.</summary>
internal sealed class StreakPageView : StreakPageLink.SceneView
{
    private const string Streaks = "streak/";
    private const string DailyGoals = "streak/goal/";
    private const string Reminders = "streak/reminders/";

    public static IReadOnlyList<PageEntry> Pages { get; } =
    [
        CreatePage(Streaks, "Streak", static () => new StreakPageViewContent().Build()),
        CreatePage(DailyGoals, "Daily goal", static () => new DailyGoalsHandler().Build()),
        CreatePage(Reminders, "Practice reminders", static () => new StreakNotifications().Build()),
    ];

    public static void EnterStreaks() => RouterSingleton.PushUrl(Streaks);

    public static void EnterDailyGoals() => RouterSingleton.PushUrl(DailyGoals);

    public static void EnterReminders() => RouterSingleton.PushUrl(Reminders);

    /// <summary>A model that can't be written through: the page only shows the days.</summary>
    public override IMutableObservable<StreakPageViewModel> CreateViewModel() =>
        Progression.ProgressionData.CursorProgressionEvents().CursorGetSet(
            static events => new StreakPageViewModel(
                [.. PracticeHistory.Of(events).DaysWithCountedEvents]),
            static (events, _) => events);

    protected override void WakeStep()
    {
        base.WakeStep();
        ShowContent = true;
    }

    private static PageEntry CreatePage(string address, string title, Func<SceneObject> content) =>
        new(address.TrimEnd('/'), title, () => ViewPage.Of(title + " page", page => new StreakPageView
        {
            SceneData = new()
            {
                OnDailyGoalsSet = { StreakAnalytics.OnDailyGoalSet },
                OnRemindersScheduled = { StreakAnalytics.OnSetPracticeReminders },
            },
            ViewContainer = new(page, new(content), VisibilityAndActiveStatus.Nothing),
        }));
}
