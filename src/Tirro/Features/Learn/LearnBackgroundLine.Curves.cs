namespace Tirro.Learn;

// The shape of the line.
internal sealed partial class LearnBackgroundLine
{
    /// <summary>Whether the line is curved. Otherwise it runs straight from card to card.</summary>
    public bool EnableCurve { get; init; } = true;

    /// <summary>The number of points of a curve, including both ends.</summary>
    public int PointsPerSegment { get; init; } = 7;

    /// <summary>The height of the sine wave of <see cref="GetCurveOffset"/>.</summary>
    public float CurveAmplitude { get; init; } = 1;

    /// <summary>By how many radians the sine wave advances in each unit of height.</summary>
    public float CurveFrequency { get; init; } = 1;

    /// <summary>Returns a point on a quadratic Bézier curve, from t = 0 at p0 to t = 1 at p2.</summary>
    public static Vector2 CalculateQuadraticBezierPoint(float t, Vector2 p0, Vector2 p1, Vector2 p2) =>
        (1 - t) * (1 - t) * p0 + 2 * (1 - t) * t * p1 + t * t * p2;

    /// <summary>Returns the sideways offset of a sine wave at a height, or 0 if curves are disabled.</summary>
    public float GetCurveOffset(float y, float phase = 0) =>
        EnableCurve ? CurveAmplitude * MathF.Sin(CurveFrequency * y + phase) : 0;

    /// <summary>Returns the points of a curve that leaves one card downwards, and reaches the next one from
    /// above.</summary>
    private Vector2[] CreateCurve(Vector2 begin, Vector2 end)
    {
        var middle = (begin + end) / 2;
        Vector2 startControl = new(begin.X, (begin.Y + middle.Y) / 2);
        Vector2 endControl = new(end.X, (middle.Y + end.Y) / 2);
        return
        [
            .. Enumerable.Range(0, PointsPerSegment).Select(i => 2f * i / (PointsPerSegment - 1)).Select(t => t < 1
                ? CalculateQuadraticBezierPoint(t, begin, startControl, middle)
                : CalculateQuadraticBezierPoint(t - 1, middle, endControl, end)),
        ];
    }
}
