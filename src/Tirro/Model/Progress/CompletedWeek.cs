using System.Globalization;

namespace Tirro.Model;

/// <summary>A week, from Sunday on, in which the learner has played. Its number is that of the year of its
/// date.</summary>
public readonly record struct CompletedWeek(DateTime Date, int week)
{
    public CompletedWeek(DateTime date) : this(date, NumberOf(date)) { }

    public int year => Date.Year;

    /// <summary>The week around New Year has a number in each of the two years, but begins only once.</summary>
    public DateTime Sunday => SundayOf(Date);

    public static DateTime SundayOf(DateTime date) => date.Date.AddDays(-(int)date.DayOfWeek);

    private static int NumberOf(DateTime date) => CultureInfo.InvariantCulture.Calendar.GetWeekOfYear(
        date, CalendarWeekRule.FirstDay, DayOfWeek.Sunday);
}
