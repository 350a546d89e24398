namespace Tirro.UI;

/// <summary>Moves a sheet while it is dragged down. It closes if it was dragged far or released fast, and returns
/// otherwise.</summary>
internal sealed class DraggableSheet(Dismissible dismissible) : Behaviour
{
    /// <summary>The downward speed that closes the sheet, in logical pixels a second.</summary>
    private const float FlickSpeed = 400;

    /// <summary>The fraction of its height after which the sheet closes.</summary>
    private const float ClosingFraction = 0.35f;

    private const float ReturnSeconds = 0.2f;

    private float _restingY;
    private bool _isDragged;

    protected override void WakeStep() => Object.GetOrAdd<GestureArea>().Panned.AddListener(OnPanned);

    private void OnPanned(GestureParameters gesture)
    {
        if (gesture.State == GestureState.Begin && Object.Get<SimpleAnimator>() is not { IsAnimating: true })
        {
            // Completes the return from an earlier drag.
            Stage.Running.Tweens.Kill(this, complete: true);
            _restingY = Rect.Position.Y;
            _isDragged = true;
        }

        if (!_isDragged || Object.Parent?.Rect is not { } container)
            return;
        var distance = Math.Max(0, -gesture.Distance.Y / container.ToWorld.M22);
        MoveTo(_restingY - distance);
        if (gesture.State != GestureState.End)
            return;
        _isDragged = false;
        var speed = -gesture.Velocity.Y / Stage.Running.Surface.Density;
        if (speed > FlickSpeed || distance > ClosingFraction * Rect.Height && speed >= 0)
        {
            // Starts the closing animation at the current position.
            Object.Get<SimpleAnimator>()?.ResetAnimations();
            Object.Get<SimpleAnimator>()?.AppearImmediate();
            dismissible.Dismiss();
        }
        else
        {
            Rect.TweenFloat(() => Rect.Position.Y, MoveTo, _restingY, ReturnSeconds).Ease(Ease.OutCubic).OwnedBy(this);
        }
    }

    private void MoveTo(float y) => Rect.Position = Rect.Position with { Y = y };
}
