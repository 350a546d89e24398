namespace Tirro.UI;

/// How things come and go.
internal static class Motions
{
    /// The object moves as a whole, each property in its own way.
    public static SimpleAnimator Animate(this SceneObject shown, params IReadOnlyList<AssetAnimationProperty> ways)
    {
        SimpleAnimator animator = new() { AssetAnimationContainers = [shown] };
        shown.Add(new AssetAnimationConfiguration { Asset = shown, Props = [.. ways] });
        shown.Add(animator);
        return animator;
    }

    /// Times are seconds.
    public static SimpleAnimator Fade(this SceneObject shown, float appear, float disappear) => shown.Animate(
        new AssetAnimationProperty(PropertyType.Opacity) { AppearDuration = appear, DisappearDuration = disappear });
}
