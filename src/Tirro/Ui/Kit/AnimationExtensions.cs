namespace Tirro.UI;

/// <summary>Animations that make objects appear, disappear and attract attention.</summary>
internal static class AnimationExtensions
{
    /// <summary>The maximum number of pulses, since a page that moves forever would always need to be drawn.</summary>
    public const int MaxPulses = 6;

    /// <summary>Adds an animator that changes these properties of the object as it appears and disappears.</summary>
    public static SimpleAnimator Animate(
        this SceneObject target, params IReadOnlyList<AssetAnimationProperty> properties)
    {
        SimpleAnimator animator = new() { AssetAnimationContainers = [target] };
        target.Add(new AssetAnimationConfiguration { Asset = target, Props = [.. properties] });
        target.Add(animator);
        return animator;
    }

    /// <summary>Adds an animator that fades the object. Times are in seconds.</summary>
    public static SimpleAnimator Fade(this SceneObject target, float appear, float disappear) => target.Animate(
        new AssetAnimationProperty(PropertyType.Opacity) { AppearDuration = appear, DisappearDuration = disappear });

    /// <summary>Shows an object while something waits, and lets it pulse a few times.</summary>
    public static void PulseWhile(this SceneObject target, bool isWaiting, float scale, float seconds = 1)
    {
        // Resets the size, since an earlier pulse may have stopped anywhere.
        Stage.Running.Tweens.Kill(target.Rect);
        target.Rect.Scale = Vector2.One;
        target.Active = isWaiting;
        if (isWaiting)
            target.Rect.TweenScale(scale, seconds).Ease(Ease.InOutSine).Repeat(MaxPulses, LoopKind.BackAndForth);
    }
}
