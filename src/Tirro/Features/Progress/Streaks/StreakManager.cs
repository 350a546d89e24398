/*
 * Watches the learner's progression events and turns them into toasts, popups and events about the
 * weekly streak and the daily goal. Begin waits for the program, the profile and the remote
 * configuration before it subscribes Follow, which then runs for each change. Follow works out the
 * streak, lets FollowDay choose the one thing to tell, and greets those who have been away. What
 * counts as news depends on _toldStreak, the streak that the learner already knows of.
 */
using Orvo.Remoting;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Learning;

using Orvo.Core;

/// Notices when a week is added to the streak, when the day's goal comes nearer, and when somebody comes back.
public sealed partial class StreakManager : SingletonBehaviour<StreakManager>
{
    /// <summary>
    /// Stored by SetDailyGoalTasks only in place of 0, so a goal chosen earlier is kept.
    /// </summary>
    private const int UsualGoal = 2;

    private IMutableObservable<IAssocable<string, ProgressionEvent>>? _events;

    /// As last told. None before the learner's own is known.
    private int? _toldStreak;

    /// <summary>
    /// Holds until the configuration is read in Begin. Without toasts, streak and goal are told in
    /// popups.
    /// </summary>
    private bool _useToasts = true;

    /// The weeks in a row.
    public SceneEvent<int> OnStreakProgressed { get; } = new();

    /// What has been done today, and the goal.
    public SceneEvent<int, int> OnDailyGoalProgressed { get; } = new();

    public SceneEvent<int> OnDailyGoalCompleted { get; } = new();

    /// The text, and what it is about: "streaktrack", "dailygoaltrack", "dailygoalcomplete" or "success".
    public SceneEvent<string, string> ShowToastMessage { get; } = new();

    private static IMutableObservable<TirroModel> Model => CoreModelLocator.CoreModel;

    private static IMutableObservable<PracticeSessionData> Practice => Model.CursorPracticeSessionData();

    private static IMutableObservable<ProgressionData> Learned => Progression.ProgressionData;

    /// <summary>
    /// Only an experiment that exists and has streaks turned off hides them; with no instance they
    /// are shown.
    /// </summary>
    private static bool AreStreaksShown => HideStreaksExperiment.Instance is not { StreaksEnabled: false };

    /// The learner has chosen a goal, or none yet.
    public void SetDailyGoalTasks() =>
        Learned.CursorSelectedTasksPerDay().Swap(static goal => goal == 0 ? UsualGoal : goal);

    /// The next learner's streak is not news.
    public void OnLogout() => _toldStreak = null;

    protected override void OnAwake() => Begin().LogErrors();

    protected override void DestroyStep()
    {
        _events.Unsubscribe(Follow);
        base.DestroyStep();
    }

    private async Task Begin()
    {
        if (TirroLogic.Instance is { } logic)
            await logic.AppReadyPromise;
        // If Follow ran before the profile was loaded, the first streak it noted might not be the
        // learner's own.
        await Model.WaitFor(static model => model.ProfileLoaded);
        var config = await Modules.Init.ServiceManager.DependOn<IRemoteConfig>(typeof(StreakManager));
        _useToasts = config.GetBool("t3_use_toasts_with_progression");
        if (!Exists)
            return;
        _events = Learned.CursorProgressionEvents();
        _events.Subscribe(Follow);
    }

    private void Follow(IAssocable<string, ProgressionEvent> events)
    {
        // Skipped entirely, so that events seen without a loaded profile leave _toldStreak as it
        // is.
        if (!Model.Value.ProfileLoaded)
            return;
        // Only events marked as streak items make up the weeks, while FollowDay is given all
        // events.
        var weeks = Progression.GetCompletedWeeks(events.Values.Where(static done => done.streakItem));
        var streak = Progression.GetStreakLength(weeks);
        // The first report after the start or a logout only sets the mark, so an old streak is not
        // announced as new.
        if (_toldStreak is { } told)
            FollowDay(events.Values, streak, told);
        // Weeks may have gone by while the program ran.
        _toldStreak = Math.Min(_toldStreak ?? streak, streak);
        // Completed weeks without a current streak mean somebody who has returned. A beginner has
        // no weeks and is not greeted.
        if (streak == 0 && weeks.Count > 0)
            WelcomeBack();
    }

    private void FollowDay(IEnumerable<ProgressionEvent> events, int streak, int told)
    {
        var goal = Learned.Value.SelectedTasksPerDay;
        var today = Progression.GetProgressionEventsForToday(events);
        // A longer streak takes precedence, and TellOfStreak reports the day's goal as completed
        // too. Otherwise one message is chosen, and none once today has its completion event. With
        // a goal of 2, 3 weeks told and a streak now of 4, the first task tells "1/2" and leaves
        // the mark at 3; the second tells of the streak.
        if (today >= goal && streak > told)
            TellOfStreak(streak);
        else if (today > 0 && !Progression.CheckForCompletionEventForToday())
            if (today >= goal)
                TellOfGoal(goal);
            else
                TellOfProgress(today, goal, events.MaxBy(static done => done.Timestamp));
    }

    private void TellOfStreak(int streak)
    {
        // Follow never raises a mark that is set, so it is done here. Left at 3 with a streak of
        // 4, it would let the next event announce the same streak again.
        _toldStreak = streak;
        OnStreakProgressed.Raise(streak);
        OnDailyGoalCompletion(RouterSingleton.CurrentUrl);
        if (_useToasts)
            ShowToastMessage.Raise($"<b>You're on a {streak}-week streak!</b> Nice!", "streaktrack");
        else
            Popup(() => StreakPopups.Continued(streak));
        OnProgressionItemCompleted(nameof(ProgressionSubtype.ActivateStreak));
    }

    private void TellOfProgress(int today, int goal, ProgressionEvent? latest)
    {
        // The toast depends on the latest event being a streak item, but the event below is raised
        // regardless.
        if (AreStreaksShown && latest is { streakItem: true })
            ShowToastMessage.Raise($"{today}/{goal} of the Daily goal complete!", "dailygoaltrack");
        OnDailyGoalProgressed.Raise(today, goal);
    }

    private void TellOfGoal(int goal)
    {
        // Read before the flag is set below, or no goal would ever count as the first.
        var isFirst = !Learned.Value.DailyGoalsStarted;
        if (_useToasts)
            ShowToastMessage.Raise("<b>Daily goal complete!</b> Good job!", "dailygoalcomplete");
        else
            Popup(() => StreakPopups.Goal(goal, isFirst));
        Learned.CursorDailyGoalsStarted().Reset(true);
        OnDailyGoalCompletion(RouterSingleton.CurrentUrl);
        OnDailyGoalCompleted.Raise(goal);
    }

    /// Once a day, to somebody who has played before, but neither this week nor last.
    private void WelcomeBack()
    {
        // On account pages it returns without noting the day, so a later change can still bring
        // the greeting. Dates are compared, not hours, so 23:50 and 00:10 are two days.
        var now = Stage.Running.Clock.LocalNow.DateTime;
        if (RouterSingleton.CurrentUrl.Contains("account/")
            || Learned.Value.PreviousWelcomeBack.Date == now.Date)
            return;
        Learned.CursorPreviousWelcomeBack().Reset(now);
        Popup(StreakPopups.WelcomeBack);
    }

    private static void Popup(Func<SceneObject> popup)
    {
        if (AreStreaksShown)
            TirroLogic.Popup(popup);
    }
}
