using Orvo.UI.Visual;
using Direction = Spare.SidePanelTransition.Direction;

namespace Spare;

/// <summary>Slides the main panel in or out at one side. Close to its place in full view, it makes a separate short
/// step, in which it is also scaled.</summary>
public sealed class SidePanelAnimator : ITransitionAnimator
{
    /// <summary>The length of the short step.</summary>
    private const float ShortStepDistance = 20;

    /// <summary>The visible part of the panel when it is moved aside.</summary>
    private const float VisibleWidth = 50;

    /// <summary>The horizontal position to which the strip of an earlier page moves, to make way for the
    /// panel.</summary>
    private const float StripAsideX = 340;

    private const float StripAsideSeconds = 0.1f;

    private const float SmallScale = 0.9f;

    /// <summary>The number of equal parts into which the transition is divided.</summary>
    private const float TotalParts = 3;

    private readonly RectNode _rect;
    private readonly SidePanelTransitionContext _context;
    private readonly bool _present;
    private readonly bool _animateNavigationBar;

    /// <summary>Whether the panel moves in this transition. Of appearing and disappearing, only one is
    /// animated.</summary>
    private readonly bool _isAnimated;
    private readonly float _shortStepOffset;
    private readonly Vector2 _initialPosition;
    private readonly Vector2 _asidePosition;
    private Texture? _snapshot;
    private bool _isPendingSnapshot;
    private bool _isOver;

    public SidePanelAnimator(
        View view, bool present, Direction direction, SidePanelTransitionContext context,
        bool animateNavigationBar)
    {
        View = view;
        _present = present;
        _context = context;
        _animateNavigationBar = animateNavigationBar;
        _rect = context.Container.Rect;
        _initialPosition = _rect.Position;
        _isAnimated = present == (direction is Direction.PresentFromLeft or Direction.PresentFromRight);
        var isLeft = direction is Direction.PresentFromLeft or Direction.DismissToLeft;
        _asidePosition = _initialPosition + new Vector2((isLeft ? -1 : 1) * (_rect.Width - VisibleWidth), 0);
        _shortStepOffset = direction is Direction.PresentFromLeft or Direction.DismissToRight
            ? -ShortStepDistance
            : ShortStepDistance;
        if (present && _isAnimated && context.StripView != view)
            MoveStripAside(context.Wrapper.Rect);
    }

    public View View { get; }

    public void Begin()
    {
        View.Visible = true;
        if (!_present && _isAnimated)
            CoroutineHost.StartCoroutine(TakeSnapshot());
        else if (_present && _context.StripView == View)
            _context.Wrapper.Active = false;
        if (_present && _isAnimated)
            _context.Container.Active = true;
        _rect.Position = _present && _isAnimated ? _asidePosition : _initialPosition;
        if (_present)
            View.ShowOnBar(_animateNavigationBar);
    }

    public void Apply(float phase)
    {
        if (!_isAnimated || _isPendingSnapshot)
            return;
        var time = phase * TotalParts;
        var (first, last) = _present
            ? (AnimationStep.GetProgress(time, 0, 2), AnimationStep.GetProgress(time, 2, 1))
            : (AnimationStep.GetProgress(time, 0, 1), AnimationStep.GetProgress(time, 1, 2));
        // The panel arrives with the short step, or leaves with it.
        var (from, over, to) = _present
            ? (_asidePosition.X, _initialPosition.X + _shortStepOffset, _initialPosition.X)
            : (_initialPosition.X, _initialPosition.X - _shortStepOffset, _asidePosition.X);
        _rect.Position =
            _initialPosition with { X = last > 0 ? float.Lerp(over, to, last) : float.Lerp(from, over, first) };
        _rect.Scale = new(_present ? float.Lerp(SmallScale, 1, last) : float.Lerp(1, SmallScale, first));
    }

    public void Cancel()
    {
        ResetPanel(!_present);
        _snapshot?.Destroy();
    }

    public void Finish()
    {
        ResetPanel(_present);
        if (!_isAnimated)
            return;
        if (_present)
        {
            _context.ReleaseStrip();
            return;
        }

        _context.ShowStrip(View, _snapshot, _asidePosition, SmallScale);
        _context.Container.Active = false;
    }

    private static void MoveStripAside(RectNode strip) =>
        strip.TweenLocalPosition(strip.LocalPosition with { X = StripAsideX }, StripAsideSeconds);

    private void ResetPanel(bool visible)
    {
        _isOver = true;
        _rect.Position = _initialPosition;
        _rect.Scale = Vector2.One;
        View.Visible = visible;
    }

    /// <summary>Takes a snapshot of the panel before it moves.</summary>
    private IEnumerator<Wait> TakeSnapshot()
    {
        _isPendingSnapshot = true;
        yield return Wait.EndOfFrame;
        if (!_isOver)
            _snapshot = Stage.Running.Surface.Capture();
        _isPendingSnapshot = false;
    }
}
