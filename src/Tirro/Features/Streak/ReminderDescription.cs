using System.Globalization;

namespace Tirro.Streak;

/// <summary>Puts reminder days and hours into words.</summary>
internal static class ReminderDescription
{
    private const int DaysInWeek = 7;
    private const string NoDays = "Choose your days";
    private const string EveryDay = "Every day";

    private static readonly string[] Counts =
        ["No reminders", "One day a week", "Two days a week", "Three days a week", "Four days a week",
            "Five days a week", "Six days a week", EveryDay];

    /// <summary>Returns the days with the hour, such as "Mon, Wed and Fri at 16:00".</summary>
    public static string Describe(IReadOnlyList<bool>? days, int hour) => GetDayNames(days) switch
    {
        [] => NoDays,
        { Length: DaysInWeek } => $"{EveryDay} at {hour}:00",
        [var only] => $"{only} at {hour}:00",
        [.. var first, var last] => $"{string.Join(", ", first)} and {last} at {hour}:00",
    };

    /// <summary>Returns the days without the hour. If there are many, it is their number instead.</summary>
    public static string DescribeDays(IReadOnlyList<bool>? days) => GetDayNames(days) switch
    {
        [] => NoDays,
        { Length: > 4 and var count } => Counts[count],
        var names => string.Join(", ", names),
    };

    /// <summary>Returns the number of days, such as "Three days a week".</summary>
    public static string DescribeCount(IReadOnlyList<bool> days) =>
        Counts[days.Take(DaysInWeek).Count(static on => on)];

    /// <summary>Returns the names of the chosen days, from Monday to Sunday. The stored list begins with
    /// Sunday.</summary>
    private static string[] GetDayNames(IReadOnlyList<bool>? days) =>
    [
        .. Enumerable.Range(1, DaysInWeek).Select(static day => day % DaysInWeek)
            .Where(day => days?.ElementAtOrDefault(day) == true)
            .Select(static day => CultureInfo.InvariantCulture.DateTimeFormat.AbbreviatedDayNames[day]),
    ];
}
