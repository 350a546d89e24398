namespace Tirro.Onboarding;

// Slides a page over the previous one, and back.
public sealed partial class OnboardingWithPermissions
{
    private Tween? _slideAnimation;

    /// <summary>Animates the change between two pages, to the right one if <paramref name="forward"/> is true.
    /// Meanwhile neither page can be clicked, so that a double click doesn't skip one.</summary>
    private Promise SwitchPageAnimation(SceneObject leftPage, SceneObject rightPage, bool forward)
    {
        _slideAnimation?.Complete();
        var (arriving, leaving) = forward ? (rightPage, leftPage) : (leftPage, rightPage);
        arriving.Active = true;
        SetPageInteractive(leftPage, false);
        SetPageInteractive(rightPage, false);
        var movingRect = rightPage.Rect;
        var restPosition = movingRect.Position;
        var offscreenPosition = restPosition + new Vector2(Rect.Width, 0);
        if (forward)
            movingRect.Position = offscreenPosition;
        Promise done = new();
        var target = forward ? restPosition : offscreenPosition;
        _slideAnimation = movingRect.TweenPosition(target, SwitchDuration).Ease(Ease.OutQuint).Completed(() =>
        {
            leaving.Active = false;
            movingRect.Position = restPosition;
            SetPageInteractive(arriving, true);
            done.Resolve();
        });
        return done;
    }

    private static void SetPageInteractive(SceneObject page, bool isInteractive) =>
        page.GetOrAdd<Group>().Interactable = isInteractive;
}
