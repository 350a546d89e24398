using Orvo.Remoting;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Streak;

using Orvo.Core;

/// <summary>Records what the learner does, announces progress of the streak and of the daily goal, and welcomes
/// learners back after a break.</summary>
public sealed partial class StreakManager : SingletonBehaviour<StreakManager>
{
    private const int DefaultGoal = 2;

    /// <summary>The answer of a popup that was closed because the learner has left its page.</summary>
    private const string PageLeft = "left";

    private IMutableObservable<IAssocable<string, ProgressionEvent>>? _events;
    private IObservable<bool>? _profileLoaded;

    /// <summary>Whether the learner's recorded activities were read once. Only progress after that is
    /// announced.</summary>
    private bool _hasReadEvents;

    /// <summary>The day and the number of its activities at the last check.</summary>
    private (DateTime Day, int Done) _lastCheck;

    /// <summary>Whether progress is announced by toasts. Otherwise it is by popups.</summary>
    private bool _useToasts = true;

    /// <summary>Whether toasts and popups about the daily goal are switched off.</summary>
    public bool DisableDailyGoalsToasts { get; init; }

    /// <summary>Raised with the new length of the streak in weeks.</summary>
    public SceneEvent<int> OnStreakProgressed { get; } = new();

    /// <summary>Raised with the number of today's activities and the goal.</summary>
    public SceneEvent<int, int> OnDailyGoalProgressed { get; } = new();

    public SceneEvent<int> OnDailyGoalCompleted { get; } = new();

    /// <summary>Raised with the text of a toast and its type: "streaktrack", "dailygoaltrack", "dailygoalcomplete" or
    /// "success".</summary>
    public SceneEvent<string, string> ShowToastMessage { get; } = new();

    private static IMutableObservable<TirroModel> Model => CoreModelLocator.CoreModel;

    private static IMutableObservable<PracticeSessionData> Practice => Model.CursorPracticeSessionData();

    private static IMutableObservable<ProgressionData> ProgressionCursor => Progression.ProgressionData;

    private static DateTime Now => Stage.Running.Clock.LocalNow.DateTime;

    private static int Goal => ProgressionCursor.Value.SelectedTasksPerDay;

    private static bool AreStreaksShown => HideStreaksExperiment.Instance is not { StreaksEnabled: false };

    /// <summary>Sets the default goal if the learner has chosen none.</summary>
    public void SetDailyGoalTasks() =>
        ProgressionCursor.CursorSelectedTasksPerDay().Swap(static goal => goal == 0 ? DefaultGoal : goal);

    /// <summary>Drops pending celebrations, so that the next learner doesn't see them.</summary>
    public void OnLogout()
    {
        _hasReadEvents = false;
        NoticeQueue.Clear();
        // At the end of the program the learner stays signed in, and sees them at the next start.
        if (!Stage.Running.HasQuit)
            PendingCelebrations.Clear();
    }

    /// <summary>Opens the popup for a longer streak.</summary>
    public static void OnStreakContinuedPrefab() => OpenIfStreaksShown(static () => StreakPopup.OpenPopup(
        Progression.GetConsecutiveWeeks(ProgressionCursor.Value.ProgressionEvents)));

    /// <summary>Opens the popup for a learner who comes back after a break.</summary>
    public static void OnWelcomeBackPrefab() => OpenIfStreaksShown(StreakPopup.OpenWelcomeBack);

    /// <summary>Celebrates the first daily goal that the learner has ever reached.</summary>
    public static void OnDailyGoalStarted() =>
        OpenIfStreaksShown(static () => DailyGoalPopup.OpenPopup(Goal, isFirst: true));

    public static void OnDailyGoalContinued() =>
        OpenIfStreaksShown(static () => DailyGoalPopup.OpenPopup(Goal, isFirst: false));

    /// <summary>Shows the popup at the end of an activity, and then leaves the page, unless the learner wants to
    /// continue. The activity is reported as done before that, so that it counts even if the program is
    /// killed.</summary>
    /// <param name="config">The texts of the popup.</param>
    /// <param name="url">The URL of the activity.</param>
    /// <param name="primaryPayload">Reports the activity as done. Called with its URL, before the popup opens.</param>
    /// <param name="secondaryPayload">Starts the activity again. Without it, the popup has no button for that.</param>
    public static async Task ShowEndScreenPopup(
        EndScreenConfig config, string url, Action<string>? primaryPayload, Action<string>? secondaryPayload = null)
    {
        primaryPayload?.Invoke(url);
        await PopupManager.Service;
        Dismissible popup = new();
        var dismissed = PopupManager.ResolveOnPageLeft(popup.Dismissed, PageLeft);
        if (config.Delay > 0)
            await CoroutineHost.DelayPromise(config.Delay);
        await PopupManager.WaitForPendingPopups;
        var answer = await PopupManager.ShowAndAwait(
            EndScreenPopup.Setup(config, popup, secondaryPayload is not null), dismissed);
        if (answer == PageLeft)
            return;
        if (answer == EndScreenPopup.ResumeAnswer)
        {
            secondaryPayload?.Invoke(answer);
            return;
        }

        // Rewards may have popups of their own, and one of them may lead to another page.
        var currentUrl = RouterSingleton.CurrentUrl;
        await PopupManager.WaitForPendingPopups;
        if (RouterSingleton.CurrentUrl == currentUrl)
            await RouterSingleton.PopUrl();
    }

    protected override void OnAwake() => Initialize().LogErrors();

    protected override void DestroyStep()
    {
        _events.Unsubscribe(CheckForThisWeekStreak);
        _profileLoaded.Unsubscribe(OnProfileLoaded);
        base.DestroyStep();
    }

    private async Task Initialize()
    {
        if (TirroLogic.Instance is { } logic)
            await logic.AppReadyPromise;
        await Model.WaitFor(static model => model.ProfileLoaded);
        var config = await Modules.Init.ServiceManager.DependOn<IRemoteConfig>(typeof(StreakManager));
        _useToasts = config.GetBool("t3_use_toasts_with_progression");
        if (!Exists)
            return;
        _profileLoaded = Model.Cursor(static model => model.ProfileLoaded);
        _profileLoaded.Subscribe(OnProfileLoaded);
        _events = ProgressionCursor.CursorProgressionEvents();
        _events.Subscribe(CheckForThisWeekStreak);
        if (StreakPopup.RemovePending())
            OnStreakContinuedPrefab();
        if (DailyGoalPopup.RemovePending())
            OnDailyGoalContinued();
    }

    /// <summary>Called with false between two profiles.</summary>
    private void OnProfileLoaded(bool isLoaded)
    {
        if (isLoaded)
            SetDailyGoalTasks();
        else
            OnLogout();
    }

    private void CheckForThisWeekStreak(IAssocable<string, ProgressionEvent> events)
    {
        if (!Model.Value.ProfileLoaded)
            return;
        var weeks = Progression.GetCompletedWeeks(events);
        var streak = Progression.GetStreakLength(weeks);
        var doneToday = Progression.GetProgressionEventsForToday(events);
        if (_hasReadEvents)
            NotifyDay(doneToday, streak);
        _hasReadEvents = true;
        _lastCheck = (Now.Date, doneToday);
        if (streak == 0 && weeks.Count > 0)
            CheckForWelcomeBackStreak();
    }

    /// <summary>Whether this week was added to the streak already. That happens when the daily goal is reached for the
    /// first time in the week, perhaps on another device.</summary>
    private static bool IsWeekAnnounced()
    {
        var now = Now.Date;
        var days = PracticeHistory.ForEvents(ProgressionCursor.Value.ProgressionEvents);
        for (var day = CompletedWeek.SundayOf(now); day <= now; day = day.AddDays(1))
        {
            if (days[day].Has(ProgressionSubtype.DayComplete, isCounted: false))
                return true;
        }

        return false;
    }

    /// <summary>Announces one of three things: a longer streak, the daily goal, or progress towards it.</summary>
    private void NotifyDay(int doneToday, int streak)
    {
        var goal = Goal;
        if (doneToday >= goal && !IsWeekAnnounced())
        {
            NotifyStreak(streak);
        }
        else if (doneToday > (_lastCheck.Day == Now.Date ? _lastCheck.Done : 0) &&
            !Progression.CheckForCompletionEventForToday())
        {
            if (doneToday >= goal)
                NotifyGoal(goal);
            else
                NotifyProgress(doneToday, goal);
        }
    }

    private void NotifyStreak(int streak)
    {
        // The daily goal was reached as well, so that the next one isn't celebrated as the first.
        ProgressionCursor.CursorDailyGoalsStarted().Reset(true);
        OnStreakProgressed.Raise(streak);
        OnDailyGoalCompletion(RouterSingleton.CurrentUrl);
        if (_useToasts)
            ShowToastMessage.Raise($"<b>You're on a {streak}-week streak!</b> Nice!", "streaktrack");
        else
            OnStreakContinuedPrefab();
        OnProgressionItemCompleted(nameof(ProgressionSubtype.ActivateStreak));
    }

    private void NotifyProgress(int doneToday, int goal)
    {
        if (AreStreaksShown && !DisableDailyGoalsToasts)
            ShowToastMessage.Raise($"{doneToday}/{goal} of the Daily goal complete!", "dailygoaltrack");
        OnDailyGoalProgressed.Raise(doneToday, goal);
    }

    private void NotifyGoal(int goal)
    {
        if (!DisableDailyGoalsToasts)
        {
            if (_useToasts)
                ShowToastMessage.Raise("<b>Daily goal complete!</b> Good job!", "dailygoalcomplete");
            else if (ProgressionCursor.Value.DailyGoalsStarted)
                OnDailyGoalContinued();
            else
                OnDailyGoalStarted();
        }

        ProgressionCursor.CursorDailyGoalsStarted().Reset(true);
        OnDailyGoalCompletion(RouterSingleton.CurrentUrl);
        OnDailyGoalCompleted.Raise(goal);
    }

    /// <summary>Welcomes the learner back, at most once a day. Call it if they have played before, but neither this
    /// week nor last week.</summary>
    private static void CheckForWelcomeBackStreak()
    {
        var now = Now;
        if (RouterSingleton.CurrentUrl.Contains("account/")
            || ProgressionCursor.Value.PreviousWelcomeBack.Date == now.Date)
        {
            return;
        }

        ProgressionCursor.CursorPreviousWelcomeBack().Reset(now);
        OnWelcomeBackPrefab();
    }

    private static void OpenIfStreaksShown(Action open)
    {
        if (AreStreaksShown)
            open();
    }
}
