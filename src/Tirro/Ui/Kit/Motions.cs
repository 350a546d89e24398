namespace Tirro.UI;

/// <summary>Animations that make objects appear, disappear and attract attention.</summary>
internal static class Motions
{
    /// <summary>The maximum number of pulses, since a page that moves forever would always need to be drawn.</summary>
    public const int MaxPulses = 6;

    /// <summary>Adds an animator that moves the object by some properties.</summary>
    public static SimpleAnimator Animate(this SceneObject shown, params IReadOnlyList<AssetAnimationProperty> ways)
    {
        SimpleAnimator animator = new() { AssetAnimationContainers = [shown] };
        shown.Add(new AssetAnimationConfiguration { Asset = shown, Props = [.. ways] });
        shown.Add(animator);
        return animator;
    }

    /// <summary>Adds an animator that fades the object. Times are in seconds.</summary>
    public static SimpleAnimator Fade(this SceneObject shown, float appear, float disappear) => shown.Animate(
        new AssetAnimationProperty(PropertyType.Opacity) { AppearDuration = appear, DisappearDuration = disappear });

    /// <summary>Shows a sign while something waits, and lets it pulse a few times.</summary>
    public static void PulseWhile(this SceneObject sign, bool isWaiting, float scale, float seconds = 1)
    {
        // Resets the size, since an earlier pulse may have stopped anywhere.
        Stage.Running.Tweens.Kill(sign.Rect);
        sign.Rect.Scale = Vector2.One;
        sign.Active = isWaiting;
        if (isWaiting)
            sign.Rect.TweenScale(scale, seconds).Ease(Ease.InOutSine).Repeat(MaxPulses, LoopKind.BackAndForth);
    }
}
