using System.Globalization;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>Builds a month's calendar in whole weeks, and marks the days and weeks in which the learner has
/// played.</summary>
internal static class CalendarHandler
{
    private const int DaysInWeek = 7;
    private const int CalendarNodesAmountShort = 5 * DaysInWeek;
    private const int CalendarNodesAmountLong = 6 * DaysInWeek;
    private const float RowHeight = 40;

    public static SceneObject GenerateCalendar(DateTime month, IReadOnlySet<DateTime> completedDays, DateTime today) =>
        new SceneObject(GetTitle(month))
        {
            new VerticalGroup { ForceExpand = (true, false) }, BuildRow(30, GetDayNames().Select(BuildDayName), null),
        }.With(GetCurrentMonthCalendarDaysWithOverflow(month).Chunk(DaysInWeek).Select(week => BuildRow(
            RowHeight,
            week.Select(day => StreakCalendarNode.Build(
                day, completedDays.Contains(day), day.Month == month.Month, day == today)),
            week.Any(completedDays.Contains))));

    public static string GetTitle(DateTime month) => $"{GetMonthName(month)} {GetYearName(month)}";

    public static string GetMonthName(DateTime date) => date.ToString("MMMM", CultureInfo.InvariantCulture);

    public static string GetYearName(DateTime date) => date.ToString("yyyy", CultureInfo.InvariantCulture);

    /// <summary>Returns the days of five or six whole weeks. The first and the last week can contain days of other
    /// months.</summary>
    public static IEnumerable<DateTime> GetCurrentMonthCalendarDaysWithOverflow(DateTime month)
    {
        var start = CompletedWeek.SundayOf(new(month.Year, month.Month, 1));
        var end = new DateTime(month.Year, month.Month, 1).AddMonths(1);
        var count = (end - start).Days > CalendarNodesAmountShort ? CalendarNodesAmountLong : CalendarNodesAmountShort;
        return Enumerable.Range(0, count).Select(day => start.AddDays(day));
    }

    private static string[] GetDayNames() => CultureInfo.InvariantCulture.DateTimeFormat.AbbreviatedDayNames;

    private static SceneObject BuildDayName(string name) => new(name)
    {
        Parts.Text(name, "Caption 2", RectNode.Fill(), "text-secondary", HorizontalAlignment.Center,
            VerticalAlignment.Middle),
    };

    /// <summary>Builds a row with seven cells and a mark for the week: a flame if the learner has played in it, or else
    /// a dot.</summary>
    /// <param name="isCompleted">Whether the learner has played in the week. Null for the names of the days, which have
    /// no mark.</param>
    private static SceneObject BuildRow(float height, IEnumerable<SceneObject> days, bool? isCompleted) =>
        new SceneObject("Week")
        {
            new LayoutElement { Preferred = new(-1, height) }, new HorizontalGroup { ForceExpand = (true, true) },
        }.With([.. days, new SceneObject("Mark").With(isCompleted switch
        {
            true => [Parts.Icon("flame", Anchored.Middle(20, 20), "action-primary")],
            false => [BuildDot()],
            null => [],
        })]);

    private static SceneObject BuildDot() => new("Dot")
    {
        Anchored.Middle(8, 8),
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("border-default") },
    };
}
