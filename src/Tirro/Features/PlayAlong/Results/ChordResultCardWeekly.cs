using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>A chord over the last weeks, as a line.</summary>
internal static class ChordResultCardWeekly
{
    private const float Height = 109;
    private const float Steady = 0.05f;
    private const float OnForm = 0.9f;

    /// <summary>From the edges of the chart to the first and the last week.</summary>
    private const float Inset = 8;

    private static readonly Vector2 Chart = new(184, 40);

    public static SceneObject Build(string chord, IReadOnlyList<(int Week, float? Share)> weeks)
    {
        float[] shares = [.. weeks.Select(static week => week.Share).OfType<float>()];
        SceneObject chart = new("Chart")
        {
            new RectNode { Anchor = new(1, 0.5f), Pivot = new(1, 0.5f), Position = new(-12, 9), SizeDelta = Chart },
            Edge(Place.Top(1)), Edge(Place.Top(1, Chart.Y / 2)), Edge(Place.Bottom(1)),
        };
        List<Vector2> points = [];
        for (var i = 0; i < weeks.Count; i++)
        {
            var x = float.Lerp(Inset, Chart.X - Inset, (float)i / (weeks.Count - 1));
            if (weeks[i].Share is { } share)
                points.Add(new(x, Chart.Y * share));
            chart.Add(Number(weeks[i].Week, x, i == weeks.Count - 1));
        }

        var colour = Looks.ChordColour(chord);
        if (points.Count > 1)
            chart.Add(new SceneObject("Line")
            {
                new Line
                {
                    Points = points, Thickness = 2.5f, Colour = Looks.Colour("text-primary"),
                    Ground = colour.WithAlpha(0.35f),
                },
            });
        foreach (var point in points)
            chart.Add(Dot(point, point == points[^1] ? colour : Colour.White, point == points[^1] ? 14 : 8));
        return new(chord)
        {
            new LayoutElement { Preferred = new(-1, Height) },
            new RoundedImage { Radius = Cards.Radius, Shadow = Looks.Elevation("1") },
            ChordBalls.Build(Place.Left(14, 52, 52), chord),
            Parts.Text(shares is [.., var last] ? $"{last:0%}" : "–", "Heading 3", Place.At(80, 28, 90, 26)),
            Parts.Text(Trend(shares), "Caption 1", Place.At(80, 56, 90, 20)), chart,
        };
    }

    /// <summary>In a word, against the week before.</summary>
    public static string Trend(IReadOnlyList<float> shares) => shares switch
    {
        _ when shares.All(static share => share == 0) => "Not heard yet",
        [.., >= OnForm] => "On form",
        [_] => "A start",
        [.., var before, var last] when last > before + Steady => last >= shares.Max() ? "Best week" : "Climbing",
        [.., var before, var last] when last < before - Steady => "Needs a visit",
        _ => "Steady",
    };

    private static SceneObject Edge(RectNode place) =>
        new("Edge") { place, new RoundedImage { Colour = Looks.Colour("border-default") } };

    private static SceneObject Dot(Vector2 point, Colour colour, float size) => new("Dot")
    {
        new RectNode { Anchor = Vector2.Zero, Position = point, SizeDelta = new(size) },
        new RoundedImage
        {
            Radius = Radii.Capsule, Colour = colour, Border = 2, BorderColour = Looks.Colour("text-primary"),
        },
    };

    private static SceneObject Number(int week, float x, bool isPresent) => new("Week")
    {
        new RectNode { Anchor = Vector2.Zero, Position = new(x, -16), SizeDelta = new(30, 16) },
        Parts.Label(
            $"{week}", isPresent ? "Number 3" : "Caption 2", isPresent ? "text-primary" : "text-secondary",
            HorizontalAlignment.Center, VerticalAlignment.Middle),
    };
}
