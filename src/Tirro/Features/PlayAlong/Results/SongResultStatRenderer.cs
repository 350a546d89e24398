/*
 * Draws a small chart at the right of its parent, with three grid lines, two labels and the shares
 * of a chord by week. Build turns each week that has a share into a point measured from the
 * chart's bottom left corner, and RenderKeyframes draws the line and the dots from that one list.
 */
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
            BuildWeekLabel($"{weeks.Count - 1} weeks ago", "Caption 2", "text-secondary", HorizontalAlignment.Left),
            BuildWeekLabel("Now", "Number 3", "text-primary", HorizontalAlignment.Right),
        };
        // A week without a share adds no point but keeps its room on the axis, so the line runs
        // straight across the gap.
        List<Vector2> points = [];
        for (var i = 0; i < weeks.Count; i++)
        {
            // The five weeks from ChordResultDetail.Of lie 42 apart: 8, 50, 92, 134 and 176. A
            // share of 0.5 lies at height 20, on the middle grid line.
            var x = float.Lerp(Inset, ChartSize.X - Inset, (float)i / (weeks.Count - 1));
            if (weeks[i] is { } share)
                points.Add(new(x, ChartSize.Y * share));
        }

        RenderKeyframes(chart, points, Theme.ChordColour(detail.Name));
        return chart;
    }

    private static void RenderKeyframes(SceneObject chart, List<Vector2> points, Colour colour)
    {
        // A single point gets its dot but no line.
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

        // The last point is the latest week with a share, which may be earlier than the current
        // one. It alone is larger and in the chord's colour; comparing by value is enough, since
        // no two points have the same x.
        foreach (var point in points)
            chart.Add(BuildDot(point, point == points[^1] ? colour : Colour.White, point == points[^1] ? 14 : 8));
    }

    private static SceneObject BuildGridLine(RectNode rect) =>
        new("Edge") { rect, new RoundedImage { Colour = Theme.Colour("border-default") } };

    /// <summary>
    /// Anchored at the bottom left corner, to match the origin of the points.
    /// </summary>
    private static SceneObject BuildDot(Vector2 point, Colour colour, float size) => new("Dot")
    {
        new RectNode { Anchor = Vector2.Zero, Position = point, SizeDelta = new(size) },
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = colour, Border = 2, BorderColour = Theme.Colour("text-primary"),
        },
    };

    /// <summary>
    /// Both labels take the same strip below the chart, and only their alignment puts them at
    /// opposite ends.
    /// </summary>
    private static SceneObject BuildWeekLabel(string text, string style, string colour, HorizontalAlignment align) =>
        new(text)
        {
            Anchored.Bottom(16, -28), Parts.Label(text, style, colour, align, VerticalAlignment.Middle),
        };
}
