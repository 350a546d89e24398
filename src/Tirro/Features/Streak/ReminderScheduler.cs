using System.Globalization;

namespace Tirro.Streak;

/// <summary>Chooses the text of a reminder, and lets the operating system start the program with <c>--remind</c> to
/// show one while it is closed.</summary>
internal static class ReminderScheduler
{
    /// <summary>How late a reminder may still be shown.</summary>
    public static readonly TimeSpan MaxDelay = TimeSpan.FromHours(4);

    private const string CommandLineOption = "--remind";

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
    /// starts the program later, perhaps on another day.</summary>
    /// <param name="days">The English names of the days that the learner chose.</param>
    public static void ShowAt(int hour, string days)
    {
        var now = DateTime.Now;
        var delay = now - now.Date.AddHours(hour);
        if (delay < TimeSpan.Zero || delay > MaxDelay || !days.Contains($"{now.DayOfWeek}"))
            return;
        var (title, body) = GetRandomReminderCopy(now);
        DesktopHost.NotifyWithoutWindow("Tirro", title, body);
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
        host.ScheduleWeeklyStart(days, hour, $"{CommandLineOption} {hour} {string.Join(',', days)}");

    public static Task Unschedule(IHost host) => ScheduleWithSystem(host, [], 0);
}
