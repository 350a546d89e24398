/*
 * Keeps the object at one of two placements, which are read from the targets when a move begins,
 * so later changes of a target don't redirect it. Appear and Disappear animate, unless the flag
 * already has their state. The other methods jump to a placement and raise no event.
 */
namespace Spare;

/// <summary>Moves its object between the positions of two other rectangles.</summary>
public sealed class SlideFromRectToRect : Behaviour
{
    private bool _isPresented;

    public SceneEvent OnAppear { get; init; } = new();

    public SceneEvent OnDisappear { get; init; } = new();

    /// <summary>The duration of a movement in seconds.</summary>
    public float SwitchDuration { get; init; } = 0.3f;

    public required RectNode AppearTarget { get; set; }

    public required RectNode HideTarget { get; set; }

    public bool StartsPresented { get; init; }

    public Ease AppearEase { get; init; } = Ease.InSine;

    public Ease DisappearEase { get; init; } = Ease.OutSine;

    public void Appear()
    {
        if (_isPresented)
            return;
        // Set before the movement ends, so that Disappear can already turn it round halfway.
        _isPresented = true;
        Placement.FromRect(AppearTarget).ApplyAnimated(Rect, SwitchDuration, AppearEase, OnAppear.Raise);
    }

    public void Disappear()
    {
        if (!_isPresented)
            return;
        _isPresented = false;
        Placement.FromRect(HideTarget).ApplyAnimated(Rect, SwitchDuration, DisappearEase, OnDisappear.Raise);
    }

    public void SetToAppearState() => SetPresented(true);

    public void SetToHideState() => SetPresented(false);

    protected override void WakeStep() => SetPresented(StartsPresented);

    private void SetPresented(bool isPresented)
    {
        _isPresented = isPresented;
        // A running tween would overwrite the new placement in its next step.
        Stage.Running.Tweens.Kill(Rect);
        Placement.FromRect(isPresented ? AppearTarget : HideTarget).ApplyTo(Rect);
    }
}
