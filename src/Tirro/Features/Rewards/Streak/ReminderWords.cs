/*
 * Puts reminder days and their hour into English phrases, from a list that holds one flag per day
 * with Sunday at index 0.
 */
using System.Globalization;

namespace Tirro.Rewards;

/// Days and hours as one says them.
internal static class ReminderWords
{
    private const int DaysInWeek = 7;

    private static readonly string[] Counts =
        ["No reminders yet", "One day a week", "Two days a week", "Three days a week", "Four days a week",
            "Five days a week", "Six days a week", "Every day"];

    /// Days come from Sunday on, and are told from Monday on.
    public static string Describe(IReadOnlyList<bool>? days, int hour)
    {
        var names = CultureInfo.InvariantCulture.DateTimeFormat.AbbreviatedDayNames;
        // The remainder turns 1 to 7 into 1 to 6 and then 0, which puts Sunday last. A null list,
        // or one that is too short, counts as days not chosen.
        string[] chosen =
        [
            .. Enumerable.Range(1, DaysInWeek).Select(static day => day % DaysInWeek)
                .Where(day => days?.ElementAtOrDefault(day) == true).Select(day => names[day]),
        ];
        // Flags 0, 1 and 3 at hour 18 give "Mon, Wed and Sun at 18:00".
        return chosen switch
        {
            [] => "Choose your days",
            { Length: DaysInWeek } => $"Every day at {hour}:00",
            [var only] => $"{only} at {hour}:00",
            [.. var first, var last] => $"{string.Join(", ", first)} and {last} at {hour}:00",
        };
    }

    /// <summary>
    /// Take caps the count at 7, the last index of Counts.
    /// </summary>
    public static string Count(IReadOnlyList<bool> days) => Counts[days.Take(DaysInWeek).Count(static on => on)];
}
