namespace Engine;

/// <summary>The easing functions of tweens. Their numbers are stored in authored data.</summary>
public enum Ease
{
    Default = 0,
    Linear = 1,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InBack,
    OutBack,
    InOutBack,
    OutBounce,
}

public static class EaseExtension
{
    /// <summary>Sets how far the "back" functions go beyond the end. This value gives a tenth of the
    /// distance.</summary>
    private const float Overshoot = 1.70158f;

    /// <summary>Returns the eased progress at this fraction of the duration, both from 0 to 1.</summary>
    public static float Evaluate(this Ease ease, float time) => ease switch
    {
        Ease.Linear => time,
        Ease.InSine => 1 - MathF.Cos(time * MathF.PI / 2),
        Ease.OutSine => MathF.Sin(time * MathF.PI / 2),
        Ease.InOutSine => (1 - MathF.Cos(time * MathF.PI)) / 2,
        Ease.InBack or Ease.OutBack or Ease.InOutBack => FromEaseIn((int)ease - (int)Ease.InBack, time, Back),
        Ease.OutBounce => Bounce(time),
        Ease.Default => Ease.OutQuad.Evaluate(time),
        // The "in", "out" and "in and out" functions of each power follow one another.
        _ => Power(((int)ease - (int)Ease.InQuad) % 3, time, 2 + ((int)ease - (int)Ease.InQuad) / 3),
    };

    private static float Power(int kind, float time, int power) => FromEaseIn(kind, time, t => MathF.Pow(t, power));

    private static float Back(float time) => time * time * ((Overshoot + 1) * time - Overshoot);

    /// <summary>Falls to the end and bounces three times, each time lower.</summary>
    private static float Bounce(float time)
    {
        const float gravity = 7.5625f, fall = 1 / 2.75f;
        var (middle, floor) = (time / fall) switch
        {
            < 1 => (0, 0),
            < 2 => (1.5f, 0.75f),
            < 2.5f => (2.25f, 0.9375f),
            _ => (2.625f, 0.984375f),
        };
        return gravity * (time - middle * fall) * (time - middle * fall) + floor;
    }

    /// <summary>Derives the "out" and "in and out" functions from the "in" function.</summary>
    private static float FromEaseIn(int kind, float time, Func<float, float> easeIn) => kind switch
    {
        0 => easeIn(time),
        1 => 1 - easeIn(1 - time),
        _ => time < 0.5f ? easeIn(2 * time) / 2 : 1 - easeIn(2 - 2 * time) / 2,
    };
}
