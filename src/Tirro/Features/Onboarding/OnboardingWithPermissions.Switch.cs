namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

/// <summary>The later page slides over the earlier one, and away from it again.</summary>
public sealed partial class OnboardingWithPermissions
{
    private Tween? _switch;

    /// <summary>Neither page reacts while they move, so that nobody goes two steps with a double click. What is still
    /// on its way is first put where it belongs.</summary>
    private Promise SwitchPageAnimation(SceneObject leftPage, SceneObject rightPage, bool forward)
    {
        _switch?.Complete();
        var (arriving, leaving) = forward ? (rightPage, leftPage) : (leftPage, rightPage);
        arriving.Active = true;
        SetPageInteractive(leftPage, false);
        SetPageInteractive(rightPage, false);
        var moving = rightPage.Rect;
        var home = moving.Position;
        var beside = home + new Vector2(Rect.Width, 0);
        if (forward)
            moving.Position = beside;
        Promise done = new();
        _switch = moving.TweenPosition(forward ? home : beside, SwitchDuration).Ease(Ease.OutQuint).Completed(() =>
        {
            leaving.Active = false;
            moving.Position = home;
            SetPageInteractive(arriving, true);
            done.Resolve();
        });
        return done;
    }

    private static void SetPageInteractive(SceneObject page, bool active) =>
        page.Require<Group>().Interactable = active;
}
