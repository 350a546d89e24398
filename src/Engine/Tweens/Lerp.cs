namespace Engine;

/// <summary>Interpolates between two values. Amounts below 0 and above 1 extrapolate.</summary>
internal static class Lerp
{
    public static readonly Func<float, float, float, float> Floats = static (a, b, amount) => a + (b - a) * amount;

    public static readonly Func<Vector2, Vector2, float, Vector2> Vectors = static (a, b, amount) =>
        a + (b - a) * amount;

    public static readonly Func<Colour, Colour, float, Colour> Colours = Colour.Lerp;

    /// <summary>Returns a point of the smooth path through these points: the first at 0, the last at 1.</summary>
    public static Vector2 PointOnPath(Vector2[] path, float amount)
    {
        var position = Math.Clamp(amount, 0, 1) * (path.Length - 1);
        var index = Math.Min((int)position, path.Length - 2);
        if (index < 0)
            return path[0];
        var t = position - index;
        var before = path[Math.Max(index - 1, 0)];
        var from = path[index];
        var to = path[index + 1];
        var after = path[Math.Min(index + 2, path.Length - 1)];
        // A Catmull-Rom spline.
        return 0.5f * (2 * from + (to - before) * t + (2 * before - 5 * from + 4 * to - after) * t * t +
            (3 * (from - to) + after - before) * t * t * t);
    }
}
