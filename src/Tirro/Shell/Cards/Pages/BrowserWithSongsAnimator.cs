namespace Tirro.Shell;

/// <summary>Fades in the parts of a page with songs, and then the line between them.</summary>
public sealed class BrowserWithSongsAnimator : Component
{
    /// <summary>Fades in a page that replaces another one.</summary>
    public SimpleAnimator? AppearInAnimator { get; set; }

    /// <summary>Fades in a page to which the learner returns.</summary>
    public SimpleAnimator? AppearOutAnimator { get; set; }

    /// <summary>Shows the line between the parts.</summary>
    public SimpleAnimator? LineAnimator { get; set; }

    /// <summary>Shows the page without an animation.</summary>
    public void SetAppear()
    {
        AppearInAnimator?.AppearImmediate();
        LineAnimator?.AppearImmediate();
    }

    /// <summary>Hides the page without an animation.</summary>
    public void SetDisappear()
    {
        foreach (var animator in new[] { AppearInAnimator, AppearOutAnimator })
        {
            animator?.DisappearImmediate();
            animator?.Enabled = animator.Object.Active = false;
        }

        LineAnimator?.DisappearImmediate();
    }

    /// <summary>Fades in a page that replaces another one.</summary>
    public void AppearIn() => Appear(AppearInAnimator);

    /// <summary>Fades in a page to which the learner returns.</summary>
    public void AppearOut() => Appear(AppearOutAnimator);

    private void Appear(SimpleAnimator? animator)
    {
        SetDisappear();
        animator?.Enabled = animator.Object.Active = true;
        animator?.Appear(() => LineAnimator?.Appear());
    }
}
