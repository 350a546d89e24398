using System.Globalization;

namespace Tirro.Model;

/// <summary>A week from Sunday to Saturday in which the learner has played. Weeks are numbered within the year of the
/// date.</summary>
public readonly record struct CompletedWeek(DateTime Date, int week)
{
    public CompletedWeek(DateTime date) : this(date, NumberOf(date)) { }

    public int year => Date.Year;

    /// <summary>The day on which the week begins. It also identifies the week around New Year, which has a number in
    /// both years.</summary>
    public DateTime Sunday => SundayOf(Date);

    public static DateTime SundayOf(DateTime date) => date.Date.AddDays(-(int)date.DayOfWeek);

    private static int NumberOf(DateTime date) => CultureInfo.InvariantCulture.Calendar.GetWeekOfYear(
        date, CalendarWeekRule.FirstDay, DayOfWeek.Sunday);
}
