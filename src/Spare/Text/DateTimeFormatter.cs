/*
 * Turns a DateTime into text by the chosen format and hands that text on for formatting, while
 * null and other types go straight to the base class. DateFormat is read at each call, so a change
 * shows from the next one.
 */
using System.Globalization;
using Orvo.Core.Extensions;

namespace Orvo.UI;

/// <summary>Formats dates. Other values are formatted as usual.</summary>
public class DateTimeFormatter : StringFormatter
{
    public enum DefaultFormats
    {
        ShortDate,
        ShortTime,
        LongDate,
        LongTime,
        BigQuery,
        Iso8601,
        Custom,
    }

    public DefaultFormats DateFormat { get; set; }

    /// <summary>
    /// The culture replaces "/" and ":" with its own separators: 5 March 2024, 14:07 can become
    /// "2024.03.05 14:07".
    /// </summary>
    public string CustomDateFormatString { get; set; } = "yyyy/MM/dd HH:mm";

    public override void Format(object? a)
    {
        // The result is a string, so formatting it can't enter this branch again.
        if (a is DateTime value)
            Format(Text(value));
        else
            base.Format(a);
    }

    private string Text(DateTime value) => DateFormat switch
    {
        DefaultFormats.ShortDate => value.ToString("d", CultureInfo.CurrentCulture),
        DefaultFormats.ShortTime => value.ToString("t", CultureInfo.CurrentCulture),
        DefaultFormats.LongDate => value.ToString("D", CultureInfo.CurrentCulture),
        DefaultFormats.LongTime => value.ToString("T", CultureInfo.CurrentCulture),
        DefaultFormats.BigQuery => value.ToStandardizedString(),
        DefaultFormats.Iso8601 => value.ToRoundTripString(),
        DefaultFormats.Custom => value.ToString(CustomDateFormatString, CultureInfo.CurrentCulture),
        _ => throw new ArgumentOutOfRangeException(nameof(DateFormat), DateFormat, "No such date format."),
    };
}
