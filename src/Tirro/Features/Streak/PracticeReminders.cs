using Modules.Init;
using Ostra.Cloud.Firebase;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Streak;

using Orvo.Core;

/// <summary>Shows practice reminders on the days and at the hour that the learner chose. The operating system schedules
/// them, so that they also come while the program is closed. If it can't, a timer shows them while the program
/// runs.</summary>
internal sealed class PracticeReminders : LifecycleBehaviour
{
    private static readonly TimeSpan CheckInterval = TimeSpan.FromSeconds(30);

    private readonly Lock _lock = new();
    private IObservable<NotificationData>? _settings;

    /// <summary>The settings of the learner who was last here; null until one is known.</summary>
    private NotificationData? _currentSettings;

    /// <summary>The time of the last check. Reminders that were due before it aren't shown any more.</summary>
    private DateTime _lastCheck;

    private ITimer? _timer;
    private volatile bool _isScheduledBySystem;

    /// <summary>Whether the learner has set reminders that the operating system can't schedule. These are only shown
    /// while the program is open.</summary>
    public static Observable<bool> AreShownOnlyWhileOpen => Stage.GetState<State>().ComeOnlyWhileOpen;

    private static TimeProvider Time => Stage.Running.Clock.Provider;

    /// <summary>False between two profiles, when the model is empty. The same learner may come back then.</summary>
    private static bool HasLearner => TirroLogic.Instance is not { Sync.HasLearner: false };

    /// <summary>Returns the times of all reminders from now to the Saturday of next week.</summary>
    public static IEnumerable<DateTime> GetNotificationsForNextWeek(DateTime now, IReadOnlyList<bool> days, int hour) =>
        from ahead in Enumerable.Range(0, 14 - (int)now.DayOfWeek)
        let date = now.Date.AddDays(ahead).AddHours(hour)
        where date > now && days.ElementAtOrDefault((int)date.DayOfWeek)
        select date;

    protected override void StartStep()
    {
        _settings = CoreModelLocator.CoreModel.NotificationDataCursor();
        _settings.Subscribe(ScheduleCurrentNotificationDays);
        if (TirroLogic.Instance is { } logic)
        {
            // A new learner's settings may be those of an empty model, so that the cursor doesn't notice them.
            SubscribeUntilDestroy(logic.ProfileLoaded, ScheduleForCurrentLearner);
            SubscribeUntilDestroy(
                () => logic.Sync.GuestStarted += ScheduleForCurrentLearner,
                () => logic.Sync.GuestStarted -= ScheduleForCurrentLearner);
        }

        ServiceManager.Get<FirebaseNotificationService>().Then(service =>
            SubscribeUntilDestroy(service.PermissionManager, _ => ScheduleWithSystem().LogErrors()));
        var time = Time;
        // A timer, since there are no frames while the window is minimised.
        _timer = time.CreateTimer(_ => ShowDueReminder(time), null, CheckInterval, CheckInterval);
    }

    protected override void DestroyStep()
    {
        _timer?.Dispose();
        _settings.Unsubscribe(ScheduleCurrentNotificationDays);
        base.DestroyStep();
    }

    private void ScheduleForCurrentLearner() =>
        ScheduleCurrentNotificationDays(CoreModelLocator.CoreModel.Value.NotificationData);

    private void ScheduleCurrentNotificationDays(NotificationData reminders)
    {
        if (!HasLearner)
            return;
        lock (_lock)
        {
            _currentSettings = reminders;
            _lastCheck = Time.GetLocalNow().DateTime;
        }

        ScheduleWithSystem().LogErrors();
    }

    private void ShowDueReminder(TimeProvider time)
    {
        // The computer may be in another time zone by now.
        TimeZoneInfo.ClearCachedData();
        var now = time.GetLocalNow().DateTime;
        DateTime due;
        lock (_lock)
        {
            var settings = _currentSettings ?? new();
            // Computed again each time, since the clock may have been set.
            due = GetNotificationsForNextWeek(
                now - ReminderScheduler.MaxDelay, settings.ReminderDays ?? [], settings.ReminderTime)
                .FirstOrDefault(now);
            var isDue = due > _lastCheck && due < now;
            _lastCheck = now;
            if (!isDue)
                return;
        }

        if (!_isScheduledBySystem && LocalNotificationManager.PushNotificationsGranted())
            ReminderNotification(due);
    }

    private static void ReminderNotification(DateTime due)
    {
        var (title, body) = ReminderScheduler.GetRandomReminderCopy(due);
        Stage.Current?.Host.Notify(title, body);
    }

    /// <summary>Passes the chosen days to the operating system. If the learner hasn't chosen any, those of an earlier
    /// learner are removed there.</summary>
    private async Task ScheduleWithSystem()
    {
        if (_currentSettings is not { } reminders)
            return;
        if (reminders.ReminderDays is not { Count: > 0 } selectedDays)
        {
            await ReminderScheduler.Unschedule(Stage.Running.Host);
            return;
        }

        DayOfWeek[] days = LocalNotificationManager.PushNotificationsGranted()
            ? [.. Enum.GetValues<DayOfWeek>().Where(day => selectedDays.ElementAtOrDefault((int)day))]
            : [];
        _isScheduledBySystem = await ReminderScheduler.ScheduleWithSystem(
            Stage.Running.Host, days, reminders.ReminderTime);
        AreShownOnlyWhileOpen.Value = !_isScheduledBySystem;
    }

    private sealed class State
    {
        public Observable<bool> ComeOnlyWhileOpen { get; } = new();
    }
}
