using System.Globalization;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Streak;

/// <summary>Chooses the text of a reminder, and lets the operating system start the program with <c>--remind</c> to
/// show one while it is closed.</summary>
internal static class ReminderScheduler
{
    /// <summary>How late a reminder may still be shown.</summary>
    public static readonly TimeSpan MaxDelay = TimeSpan.FromMinutes(10);

    private const string CommandLineOption = "--remind";

    /// <summary>The preference with the last day on which the learner has done enough, so that no more reminders
    /// come.</summary>
    private const string LastDayDoneKey = "Tirro.Streak.LastDayDone";

    /// <summary>The texts. None of them says what the learner has done, since a program that was started for a reminder
    /// hasn't loaded the profile.</summary>
    private static readonly ReminderCopy[] ReminderCopies =
    [
        new("Five minutes?", "Your ukulele is still in tune. Probably."),
        new("Two chords and a song", "It's {dayOfWeek}, a good day for both."),
        new("One song before dinner", "The potatoes can wait three minutes.", Hour: 16),
        new("Your fingers remember", "Show them C, and they'll do the rest."),
        new("Your practice day", "You picked {dayOfWeek} yourself. Good choice."),
        new("The porch is free", "Come and play a round."),
        new("A song is waiting", "You choose which."),
        new("Just tune it", "That counts, too. The rest often follows."),
    ];

    /// <param name="Title">The first line.</param>
    /// <param name="Body">The text below it.</param>
    /// <param name="Hour">The hour of the reminders for which the text is meant, or null for any.</param>
    private sealed record ReminderCopy(string Title, string Body, int? Hour = null);

    /// <summary>Shows a reminder that was due today at this hour. If the computer slept then, the operating system
    /// starts the program later. In that case nothing is shown.</summary>
    public static void ShowAt(int hour)
    {
        var now = DateTime.Now;
        var delay = now - now.Date.AddHours(hour);
        if (delay < TimeSpan.Zero || delay > MaxDelay || IsDayDone(new(Folders.ForUser("Tirro").Data), now))
            return;
        var (title, body) = GetRandomReminderCopy(now);
        DesktopHost.NotifyWithoutWindow("Tirro", title, body);
    }

    /// <summary>Whether the learner has done enough on this day, so that no reminder is needed.</summary>
    public static bool IsDayDone(Preferences preferences, DateTime day) =>
        preferences.GetText(LastDayDoneKey) == ActivityUrl.FormatDay(day);

    /// <summary>Drops the reminders that are still to come on this day.</summary>
    public static void MarkDayAsDone(Preferences preferences, DateTime day)
    {
        preferences.Set(LastDayDoneKey, ActivityUrl.FormatDay(day));
        preferences.Flush();
    }

    /// <summary>Stores whether the learner has reached the daily goal today, or completed the daily practice. A program
    /// that is started for a reminder can't ask the profile.</summary>
    public static void StoreWhetherDayIsDone()
    {
        var progression = Progression.ProgressionData.Value;
        var isDone = Progression.HasToday(ProgressionSubtype.DailyPractice)
            || Progression.GetProgressionEventsForToday(progression.ProgressionEvents)
                >= Math.Max(1, progression.SelectedTasksPerDay);
        Stage.Running.Preferences.Set(
            LastDayDoneKey, isDone ? ActivityUrl.FormatDay(Stage.Running.Clock.LocalNow.DateTime) : "");
    }

    public static (string Title, string Body) GetRandomReminderCopy(DateTime due)
    {
        var fitting = ReminderCopies.Where(text => text.Hour is null || text.Hour == due.Hour).ToArray();
        var (title, body, _) = fitting[Random.Shared.Next(fitting.Length)];
        return (title, body.Replace("{dayOfWeek}", due.ToString("dddd", CultureInfo.InvariantCulture)));
    }

    /// <summary>Lets the operating system start the program on these days. Returns false if it can't. Reminders then
    /// only come while the program is open.</summary>
    public static Task<bool> ScheduleWithSystem(IHost host, IReadOnlyList<DayOfWeek> days, int hour) =>
        host.ScheduleWeeklyStart(days, hour, $"{CommandLineOption} {hour}");

    public static Task Unschedule(IHost host) => ScheduleWithSystem(host, [], 0);
}
