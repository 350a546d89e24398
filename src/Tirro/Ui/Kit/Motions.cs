namespace Tirro.UI;

/// <summary>How things come and go.</summary>
internal static class Motions
{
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
}
