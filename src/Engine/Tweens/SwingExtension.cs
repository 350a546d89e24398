namespace Engine;

/// <summary>Tweens that swing or shake, and end where they began.</summary>
public static class SwingExtension
{
    /// <summary>Moves out by <paramref name="strength"/>, and swings back to the start.</summary>
    /// <param name="elasticity">How far it also swings to the other side, from 0 to 1.</param>
    /// <param name="snapping">Whether positions are rounded to whole units.</param>
    public static Tween PunchPosition(
        this RectNode rect, Vector2 strength, float seconds, int vibrations = 10, float elasticity = 1,
        bool snapping = false) =>
        Swing(rect, "position", () => rect.Position, v => rect.Position = snapping ? Vector2.Round(v) : v, seconds,
            Punch(strength, vibrations, elasticity));

    public static Tween PunchScale(
        this RectNode rect, Vector2 strength, float seconds, int vibrations = 10, float elasticity = 1) =>
        Swing(rect, "scale", () => rect.Scale, v => rect.Scale = v, seconds, Punch(strength, vibrations, elasticity));

    /// <summary>Shakes to and fro in changing directions.</summary>
    /// <param name="randomness">How many degrees a movement may deviate from the opposite direction of the one
    /// before.</param>
    public static Tween ShakePosition(
        this RectNode rect, Vector2 strength, float seconds, int vibrations = 10, float randomness = 90,
        bool fadeOut = true) =>
        Swing(rect, "position", () => rect.Position, v => rect.Position = v, seconds,
            Shake(strength, seconds, vibrations, randomness, fadeOut));

    public static Tween ShakeRotation(
        this RectNode rect, float strength, float seconds, int vibrations = 10, bool fadeOut = true) =>
        Swing(rect, "rotation", () => new Vector2(rect.Rotation), v => rect.Rotation = v.X, seconds,
            Shake(new Vector2(strength, 0), seconds, vibrations, 0, fadeOut));

    private static Tween Swing(
        RectNode rect, string propertyName, Func<Vector2> read, Action<Vector2> write, float seconds,
        Func<float, Vector2> offsetAt)
    {
        // The tween's own value is the time. The property's first value is read when the tween begins.
        var origin = Vector2.Zero;
        return new ValueTween<float>(
            rect, propertyName, () =>
            {
                origin = read();
                return 0;
            },
            time => write(time >= 1 ? origin : origin + offsetAt(time)), 1, seconds, Lerp.Floats).Ease(Ease.Linear);
    }

    private static Func<float, Vector2> Punch(Vector2 strength, int vibrations, float elasticity) => time =>
    {
        var swing = MathF.Sin(time * MathF.PI * Math.Max(1, vibrations)) * (1 - time);
        return strength * (swing < 0 ? swing * elasticity : swing);
    };

    private static Func<float, Vector2> Shake(
        Vector2 strength, float seconds, int vibrations, float randomness, bool fadeOut)
    {
        // The directions alternate, each turned a little at random.
        var offsets = new Vector2[Math.Max(2, (int)(vibrations * seconds)) + 1];
        var angle = Random.Shared.NextSingle() * 360;
        for (var i = 1; i < offsets.Length - 1; i++)
        {
            angle += 180 + (Random.Shared.NextSingle() * 2 - 1) * randomness;
            var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
            var fade = fadeOut ? 1 - (float)i / offsets.Length : 1;
            offsets[i] = strength * (strength.Y == 0 ? new Vector2(i % 2 * 2 - 1, 0) : new Vector2(cos, sin)) * fade;
        }

        return time => Lerp.PointOnPath(offsets, time);
    }
}
