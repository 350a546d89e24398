namespace Tirro.UI;

/// <summary>How things come and go, and ask to be seen.</summary>
internal static class Motions
{
    /// <summary>Nothing moves without end, or the page would never rest.</summary>
    public const int MaxPulses = 6;

    /// <summary>The object moves as a whole, each property in its own way.</summary>
    public static SimpleAnimator Animate(this SceneObject shown, params IReadOnlyList<AssetAnimationProperty> ways)
    {
        SimpleAnimator animator = new() { AssetAnimationContainers = [shown] };
        shown.Add(new AssetAnimationConfiguration { Asset = shown, Props = [.. ways] });
        shown.Add(animator);
        return animator;
    }

    /// <summary>Times are seconds.</summary>
    public static SimpleAnimator Fade(this SceneObject shown, float appear, float disappear) => shown.Animate(
        new AssetAnimationProperty(PropertyType.Opacity) { AppearDuration = appear, DisappearDuration = disappear });

    /// <summary>A sign that something waits: it is there for as long, and beats until it must have been seen.</summary>
    public static void PulseWhile(this SceneObject sign, bool isWaiting, float scale, float seconds = 1)
    {
        // From its own size, wherever the last beat was.
        Stage.Running.Tweens.Kill(sign.Rect);
        sign.Rect.Scale = Vector2.One;
        sign.Active = isWaiting;
        if (isWaiting)
            sign.Rect.TweenScale(scale, seconds).Ease(Ease.InOutSine).Repeat(MaxPulses, LoopKind.BackAndForth);
    }
}
