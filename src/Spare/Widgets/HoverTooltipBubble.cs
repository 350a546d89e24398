/*
 * Bounces the bubble between its stored position and a point 10 units lower in Y, until closing or
 * disabling ends that. SetupAnimationValues has to run before AnimateBubble, which does nothing
 * without a stored position.
 */
namespace Spare;

/// <summary>A bouncing bubble that is shown until the learner has opened the page to which it points.</summary>
public sealed class HoverTooltipBubble : Behaviour
{
    private const float SlideDistance = 10;
    private const float SlideSeconds = 0.5f;
    private const float ClosedScale = 0.25f;
    private const float CloseSeconds = 0.25f;

    private Vector2? _startPosition;
    private Tween? _hoverSequence;
    private Tween? _closeSequence;

    public required SceneObject TooltipBubble { get; init; }

    /// <summary>Stores the bubble's position, from which <see cref="AnimateBubble"/> moves it.</summary>
    public void SetupAnimationValues() => _startPosition = TooltipBubble.Rect.Position;

    public void AnimateBubble()
    {
        if (_startPosition is not { } start)
            return;
        _hoverSequence?.Kill();
        // Y comes from the stored position, so a restart in the middle of a bounce doesn't shift
        // the low point.
        var low = TooltipBubble.Rect.Position with { Y = start.Y - SlideDistance };
        _hoverSequence = TooltipBubble.Rect.TweenPosition(low, SlideSeconds).Repeat(-1, LoopKind.BackAndForth);
    }

    public void CloseBubble()
    {
        _closeSequence?.Kill();
        _closeSequence = TooltipBubble.Rect.TweenScale(ClosedScale, CloseSeconds).Completed(() =>
        {
            // Deactivated only after shrinking, and the bubble keeps bouncing until then.
            TooltipBubble.Active = false;
            _hoverSequence?.Kill();
        });
    }

    protected override void DisableStep()
    {
        _hoverSequence?.Kill();
        // A bounce can stop anywhere, and the next setup would store that place as the start.
        if (_startPosition is { } start)
            TooltipBubble.Rect.Position = start;
    }
}
