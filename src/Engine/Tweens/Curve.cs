namespace Engine;

/// <summary>A curve through authored points, for movements that no formula describes.</summary>
public sealed class Curve(params Curve.Keyframe[] keys)
{
    /// <summary>A point of the curve, with its slopes on both sides.</summary>
    public readonly record struct Keyframe(float Time, float Value, float SlopeIn = 0, float SlopeOut = 0);

    public IReadOnlyList<Keyframe> Keys => keys;

    /// <summary>Returns the value at this time. Before the first key and after the last one it is constant.</summary>
    public float Evaluate(float time)
    {
        if (keys.Length == 0)
            return 0;
        if (time <= keys[0].Time)
            return keys[0].Value;
        for (var i = 1; i < keys.Length; i++)
        {
            if (time < keys[i].Time)
                return Interpolate(keys[i - 1], keys[i], time);
        }

        return keys[^1].Value;
    }

    /// <summary>Returns the easing function of a cubic Bézier curve from (0, 0) to (1, 1) with these control
    /// points.</summary>
    public static Func<float, float> Bezier(float x1, float y1, float x2, float y2) => time =>
    {
        // The curve's x grows steadily, so halving finds the parameter; 20 halvings are finer than a pixel.
        var low = 0f;
        var high = 1f;
        for (var i = 0; i < 20; i++)
        {
            var middle = (low + high) / 2;
            if (Cubic(x1, x2, middle) < time)
                low = middle;
            else
                high = middle;
        }

        return time <= 0 ? 0 : time >= 1 ? 1 : Cubic(y1, y2, (low + high) / 2);
    };

    private static float Cubic(float first, float second, float t) =>
        3 * (1 - t) * (1 - t) * t * first + 3 * (1 - t) * t * t * second + t * t * t;

    private static float Interpolate(Keyframe from, Keyframe to, float time)
    {
        var length = to.Time - from.Time;
        var t = (time - from.Time) / length;
        // A cubic Hermite spline.
        var t2 = t * t;
        var t3 = t * t * t;
        return (2 * t3 - 3 * t2 + 1) * from.Value + (t3 - 2 * t2 + t) * length * from.SlopeOut +
            (3 * t2 - 2 * t3) * to.Value + (t3 - t2) * length * to.SlopeIn;
    }
}
