using System.Globalization;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Calls the learner on the days and at the hour that they chose, also while the window is minimised. What was
/// due while the program did not run, or the computer slept, is not made up for.</summary>
internal sealed class PracticeReminders : Behaviour
{
    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(30);

    /// <summary>A reminder that is later than this would only puzzle.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(10);

    private static readonly ReminderCopy[] Texts =
    [
        new("Five minutes?", "Your ukulele is still in tune. Probably."),
        new("Two chords and a song", "It's {dayOfWeek}, a good day for both."),
        new("One song before dinner", "The potatoes can wait three minutes."),
        new("Your fingers remember", "Show them C, and they'll do the rest."),
        new("Your practice day", "You picked {dayOfWeek} yourself. Good choice."),
        new("The porch is free", "Come and play a round."),
        new("Something new is waiting", "Your next lesson takes one minute."),
        new("Just tune it", "That counts, too. The rest often follows."),
    ];

    private sealed record ReminderCopy(string Title, string Body);

    private readonly Lock _gate = new();
    private IObservable<NotificationData>? _settings;
    private NotificationData _wanted = new();
    private DateTime? _next;
    private ITimer? _timer;

    private static TimeProvider Time => Stage.Running.Clock.Provider;

    /// <summary>Every chosen day from now to the Saturday of next week.</summary>
    public static IEnumerable<DateTime> GetNotificationsForNextWeek(DateTime now, IReadOnlyList<bool> days, int hour) =>
        from ahead in Enumerable.Range(0, 14 - (int)now.DayOfWeek)
        let date = now.Date.AddDays(ahead).AddHours(hour)
        where date > now && days.ElementAtOrDefault((int)date.DayOfWeek)
        select date;

    protected override void StartStep()
    {
        _settings = CoreModelLocator.CoreModel.NotificationDataCursor();
        _settings.Subscribe(ScheduleCurrentNotificationDays);
        var time = Time;
        // No frame comes while the window is minimised.
        _timer = time.CreateTimer(_ => Check(time), null, Pause, Pause);
    }

    protected override void DestroyStep()
    {
        _timer?.Dispose();
        _settings.Unsubscribe(ScheduleCurrentNotificationDays);
    }

    private void ScheduleCurrentNotificationDays(NotificationData wanted)
    {
        lock (_gate)
        {
            _wanted = wanted;
            _next = NextAfter(Time.GetLocalNow().DateTime);
        }
    }

    private void Check(TimeProvider time)
    {
        // The learner may be in another zone by now.
        TimeZoneInfo.ClearCachedData();
        var now = time.GetLocalNow().DateTime;
        DateTime due;
        lock (_gate)
        {
            if (_next is not { } next || now < next)
                return;
            (due, _next) = (next, NextAfter(now));
        }

        if (now - due <= Patience && LocalNotificationManager.PushNotificationsGranted())
            ReminderNotification(due);
    }

    private static void ReminderNotification(DateTime due)
    {
        var (title, body) = GetRandomReminderCopy();
        Stage.Current?.Host.Notify(
            title, body.Replace("{dayOfWeek}", due.ToString("dddd", CultureInfo.InvariantCulture)));
    }

    private static ReminderCopy GetRandomReminderCopy() => Texts[Random.Shared.Next(Texts.Length)];

    private DateTime? NextAfter(DateTime now)
    {
        foreach (var date in GetNotificationsForNextWeek(now, _wanted.ReminderDays ?? [], _wanted.ReminderTime))
            return date;
        return null;
    }
}
