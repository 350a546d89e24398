using Tirro.Browser;

namespace Tirro.Learning;

/// <summary>What moves on the path to show how far the learner has come. Whatever is still on its way ends with its
/// object, and calls nobody then.</summary>
internal sealed class LearnCardAnimator : Component
{
    public void AnimateCanvas(
        Group canvas, float from, float to, float duration, float delay = 0, Action? onComplete = null)
    {
        canvas.Alpha = from;
        canvas.TweenAlpha(to, duration).After(delay).OwnedBy(this).Completed(onComplete);
    }

    /// <summary>Brings a card into view. The target is its place in the list.</summary>
    public void DoScroll(BrowserScroller scroller, float target, float duration, float delay = 0) =>
        new Sequence(scroller).Wait(delay).Call(() => scroller.ScrollToSelection(target, duration)).OwnedBy(this);

    protected override void DestroyStep() => Stage.Running.Tweens.Kill(this);
}
