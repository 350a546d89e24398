namespace Tamsil.Graphics;

/// <summary>Converts cubic Bézier curves to points. A sample has its position in x and y, and the curve's direction in
/// z and w.</summary>
public static class BezierPath
{
    /// <summary>Returns so many samples that the straight lines between them stay within this threshold of the
    /// curve.</summary>
    public static IEnumerable<Vector4> CreateCubicSegments(
        Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3, float splitThreshold)
    {
        var start = Compute(0);
        var middle = Compute(0.5f);
        var end = Compute(1);
        return [.. Split(start, middle, 0, 0.5f), .. Split(middle, end, 0.5f, 1), end];

        Vector4 Compute(float t) => ComputeCubic(t, p0, p1, p2, p3);

        IEnumerable<Vector4> Split(Vector4 first, Vector4 last, float firstT, float lastT)
        {
            var from = first.AsVector2();
            var to = last.AsVector2();
            if (Vector2.DistanceSquared(from, to) > splitThreshold * splitThreshold)
            {
                var middleT = (firstT + lastT) * 0.5f;
                var midpoint = Compute(middleT);
                if (DistanceLineToPoint(from, to, midpoint.AsVector2()) > splitThreshold)
                    return Split(first, midpoint, firstT, middleT).Concat(Split(midpoint, last, middleT, lastT));
            }

            return [first];
        }
    }

    public static Vector4 ComputeCubic(float t, Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3)
    {
        var position = Cubic(t, p0, p1, p2, p3);
        var direction = DerivativeCubic(t, p0, p1, p2, p3);
        return new(position, direction.X, direction.Y);
    }

    public static Vector2 Cubic(float t, Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3) =>
        Vector2.Lerp(Quad(t, p0, p1, p2), Quad(t, p1, p2, p3), t);

    public static Vector2 Quad(float t, Vector2 q0, Vector2 q1, Vector2 q2) =>
        Vector2.Lerp(Vector2.Lerp(q0, q1, t), Vector2.Lerp(q1, q2, t), t);

    /// <summary>Returns the direction of the curve, with two thirds of the derivative's length.</summary>
    public static Vector2 DerivativeCubic(float t, Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3) =>
        2 * Quad(t, p1 - p0, p2 - p1, p3 - p2);

    /// <summary>Returns the distance of the last point from the line through the first two.</summary>
    public static float DistanceLineToPoint(Vector2 q1, Vector2 q2, Vector2 q0) =>
        MathF.Abs(Vector2.Cross(q2 - q1, q1 - q0)) / Vector2.Distance(q1, q2);
}
