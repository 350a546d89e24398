/*
 * Turns a date and three flags into a disc with the number of the day on it; the flags choose only
 * colours and text style, and no state is kept between calls.
 */
using System.Globalization;
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>Builds a day of the calendar. Today has a filled disc, which turns green once the learner has
/// played.</summary>
internal static class StreakCalendarNode
{
    private const float Size = 34;

    public static SceneObject Build(DateTime day, bool isCompleted, bool isInMonth, bool isToday)
    {
        // isInMonth matters only in the last case, so a completed day of a neighbouring month
        // looks like one of this month. An open day outside the month gets a transparent disc and
        // tertiary text.
        var (background, text) = (isToday, isCompleted) switch
        {
            (true, true) => ("green/forest", "text-on-action"),
            (true, false) => ("blue/700", "text-on-action"),
            (false, true) => ("surface-success", "green/forest"),
            _ => ("transparent", isInMonth ? "text-secondary" : "text-tertiary"),
        };
        return new("Day")
        {
            new SceneObject("Disc")
            {
                Anchored.Middle(Size, Size),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(background) },
            },
            Parts.Text(
                day.Day.ToString(CultureInfo.InvariantCulture), isToday || isCompleted ? "Button 2" : "Body 2",
                RectNode.Fill(), text, HorizontalAlignment.Center, VerticalAlignment.Middle),
        };
    }
}
