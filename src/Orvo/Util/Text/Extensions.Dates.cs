using System.Globalization;
using Orvo.Core.Container;

namespace Orvo.Core.Extensions;

public static partial class Extensions
{
    public const string StandardizedDateTimeFormatString = @"yyyy-MM-dd HH\:mm\:ss";

    public static int Clamp(this int value, int min, int max) => value < min ? min : value > max ? max : value;

    public static float Clamp(this float value, float min, float max) => value < min ? min : value > max ? max : value;

    public static DateTime TruncateToSeconds(this DateTime dateTime) =>
        dateTime.AddTicks(-(dateTime.Ticks % TimeSpan.TicksPerSecond));

    public static string ToStandardizedString(this DateTime dateTime) =>
        dateTime.ToString(StandardizedDateTimeFormatString, CultureInfo.InvariantCulture);

    public static DateTime ToStandardizedDateTime(this string str) =>
        DateTime.ParseExact(str, StandardizedDateTimeFormatString, CultureInfo.InvariantCulture);

    /// <summary>Whether the range contains the date. Its end doesn't belong to it.</summary>
    public static bool Contains(this IDateRange dateRange, DateTime dateTime) =>
        dateRange.Begin <= dateTime && dateTime < dateRange.End;

    public static string ToRoundTripString(this DateTime dateTime) =>
        dateTime.ToString("O", CultureInfo.InvariantCulture);

    /// <summary>Parses a date, and keeps the kind that the text gives.</summary>
    public static DateTime ToRoundTripDateTime(this string str) =>
        DateTime.ParseExact(str, "O", CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind);

    public static string ToPrettyTimeLeft(this TimeSpan p) =>
        p.TotalDays >= 3 ? $"{Math.Round(p.TotalDays)} Days"
        : p.TotalHours >= 8 ? $"{Math.Round(p.TotalHours)} Hours"
        : $"{p.Hours}h {p.Minutes}m";
}
