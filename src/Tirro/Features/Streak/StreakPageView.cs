/*
 * Registers three pages by URL, and opens them by pushing the same URLs to the router. The pages
 * share this view class and differ only in URL, title and content. The view model turns the
 * progression events into the days with counted events, and the contents get those days through
 * their common base.
 */
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Streak;

/// <summary>The view of the pages for the streak, the daily goal and the reminders. It provides the days on which the
/// learner has played.</summary>
internal sealed class StreakPageView : StreakPageLink.SceneView
{
    private const string StreaksUrl = "streak/";
    private const string DailyGoalsUrl = "streak/goal/";
    private const string RemindersUrl = "streak/reminders/";

    public static IReadOnlyList<PageEntry> Pages { get; } =
    [
        CreatePage(StreaksUrl, "Streak", static () => new StreakPageViewContent().Build()),
        CreatePage(DailyGoalsUrl, "Daily goal", static () => new DailyGoalsHandler().Build()),
        CreatePage(RemindersUrl, "Practice reminders", static () => new StreakNotifications().Build()),
    ];

    public static void EnterStreaks() => RouterSingleton.PushUrl(StreaksUrl);

    public static void EnterDailyGoals() => RouterSingleton.PushUrl(DailyGoalsUrl);

    public static void EnterReminders() => RouterSingleton.PushUrl(RemindersUrl);

    /// <summary>Creates a model that can't be changed, since the pages only show the days.</summary>
    public override IMutableObservable<StreakPageViewModel> CreateViewModel() =>
        Progression.ProgressionData.CursorProgressionEvents().CursorGetSet(
            static events => new StreakPageViewModel(
                [.. PracticeHistory.ForEvents(events).DaysWithCountedEvents]),
            static (events, _) => events);

    protected override void WakeStep()
    {
        base.WakeStep();
        // The base class wakes first, and only then is the content asked for.
        ShowContent = true;
    }

    /// <summary>
    /// The URL constants end with a slash for the router, but the entry gets its URL without it:
    /// "streak/goal/" becomes "streak/goal". The content is passed on as a function, so this method
    /// builds none itself. All three pages get both analytics handlers.
    /// </summary>
    private static PageEntry CreatePage(string url, string title, Func<SceneObject> content) =>
        new(url.TrimEnd('/'), title, () => ViewPage.Build(title + " page", page => new StreakPageView
        {
            SceneData = new()
            {
                OnDailyGoalsSet = { StreakAnalytics.OnDailyGoalSet },
                OnRemindersScheduled = { StreakAnalytics.OnSetPracticeReminders },
            },
            ViewContainer = new(page, new(content), VisibilityAndActiveStatus.Nothing),
        }));
}
