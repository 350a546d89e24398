using Tirro.Shell;

namespace Tirro.Learn;

/// <summary>Runs animations of the path, whose durations are in seconds. When this object is destroyed, they end
/// without calling their callbacks.</summary>
internal sealed class LearnCardAnimator : Component
{
    /// <summary>Fades a group of objects in or out.</summary>
    public void AnimateCanvas(
        Group canvas, float from, float to, float duration, float delay = 0, Action? onComplete = null)
    {
        canvas.Alpha = from;
        canvas.TweenAlpha(to, duration).After(delay).OwnedBy(this).Completed(onComplete);
    }

    /// <summary>Scrolls to a card after a delay. The target is its position in the list.</summary>
    public void DoScroll(BrowserScroller scroller, float target, float duration, float delay = 0) =>
        new Sequence(scroller).Wait(delay).Call(() => scroller.ScrollToSelection(target, duration)).OwnedBy(this);

    protected override void DestroyStep() => Stage.Running.Tweens.Kill(this);
}
