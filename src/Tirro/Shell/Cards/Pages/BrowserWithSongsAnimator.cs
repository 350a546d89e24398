namespace Tirro.Browser;

/// <summary>Fades in the parts of a page with songs, and then the line between them.</summary>
public sealed class BrowserWithSongsAnimator : Component
{
    public SimpleAnimator? AppearInAnimator { get; set; }

    public SimpleAnimator? AppearOutAnimator { get; set; }

    public SimpleAnimator? LineAnimator { get; set; }

    public void SetAppear()
    {
        AppearInAnimator?.AppearImmediate();
        LineAnimator?.AppearImmediate();
    }

    public void SetDisappear()
    {
        foreach (var animator in new[] { AppearInAnimator, AppearOutAnimator })
        {
            animator?.DisappearImmediate();
            animator?.Enabled = animator.Object.Active = false;
        }

        LineAnimator?.DisappearImmediate();
    }

    public void AppearIn() => Appear(AppearInAnimator);

    public void AppearOut() => Appear(AppearOutAnimator);

    private void Appear(SimpleAnimator? animator)
    {
        SetDisappear();
        animator?.Enabled = animator.Object.Active = true;
        animator?.Appear(() => LineAnimator?.Appear());
    }
}
