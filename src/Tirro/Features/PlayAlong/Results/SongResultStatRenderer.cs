using System.Globalization;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Draws the chart of a chord's results: a line over the weeks, with a dot for each in which it was
/// played.</summary>
internal static class SongResultStatRenderer
{
    /// <summary>The space from the chart's edges to the first and the last week.</summary>
    private const float Inset = 8;

    private static readonly Vector2 ChartSize = new(184, 40);

    public static SceneObject Build(ChordResultDetail detail)
    {
        var weeks = detail.Weeks;
        SceneObject chart = new("Chart")
        {
            new RectNode { Anchor = new(1, 0.5f), Pivot = new(1, 0.5f), Position = new(-12, 9), SizeDelta = ChartSize },
            BuildGridLine(Anchored.Top(1)), BuildGridLine(Anchored.Top(1, ChartSize.Y / 2)),
            BuildGridLine(Anchored.Bottom(1)),
        };
        List<Vector2> points = [];
        for (var i = 0; i < weeks.Count; i++)
        {
            var x = float.Lerp(Inset, ChartSize.X - Inset, (float)i / (weeks.Count - 1));
            if (weeks[i].Share is { } share)
                points.Add(new(x, ChartSize.Y * share));
            chart.Add(BuildWeekLabel(weeks[i].Monday, x, i == weeks.Count - 1));
        }

        RenderKeyframes(chart, points, Theme.ChordColour(detail.Name));
        return chart;
    }

    private static void RenderKeyframes(SceneObject chart, List<Vector2> points, Colour colour)
    {
        if (points.Count > 1)
        {
            chart.Add(new SceneObject("Line")
            {
                new Line
                {
                    Points = points, Thickness = 2.5f, Colour = Theme.Colour("text-primary"),
                    FillColour = colour.WithAlpha(0.35f),
                },
            });
        }

        foreach (var point in points)
            chart.Add(BuildDot(point, point == points[^1] ? colour : Colour.White, point == points[^1] ? 14 : 8));
    }

    private static SceneObject BuildGridLine(RectNode rect) =>
        new("Edge") { rect, new RoundedImage { Colour = Theme.Colour("border-default") } };

    private static SceneObject BuildDot(Vector2 point, Colour colour, float size) => new("Dot")
    {
        new RectNode { Anchor = Vector2.Zero, Position = point, SizeDelta = new(size) },
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = colour, Border = 2, BorderColour = Theme.Colour("text-primary"),
        },
    };

    private static SceneObject BuildWeekLabel(DateTime monday, float x, bool isCurrent) => new("Week")
    {
        new RectNode { Anchor = Vector2.Zero, Position = new(x, -20), SizeDelta = new(40, 16) },
        Parts.Label(
            isCurrent ? "Now" : monday.ToString("MMM d", CultureInfo.InvariantCulture), isCurrent ? "Number 3" : "Caption 2", isCurrent ? "text-primary" : "text-secondary",
            HorizontalAlignment.Center, VerticalAlignment.Middle),
    };
}
