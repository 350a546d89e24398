using Orvo.UI.Visual;
using Direction = Tirro.Shell.SidePanelTransition.Direction;

namespace Tirro.Shell;

/// <summary>Moves the main panel in or out at one side, with a little swing at the end if it is fully
/// visible.</summary>
public sealed class SidePanelAnimator : ITransitionAnimator
{
    /// <summary>The distance of the swing.</summary>
    private const float MainPanelIntermediateX = 20;

    /// <summary>The visible part of the panel when it is moved aside.</summary>
    private const float MainPanelShownX = 50;

    private const float StripAsideX = 340;
    private const float SmallScale = 0.9f;
    private const float Length = 3;

    private readonly RectNode _rect;
    private readonly SidePanelTransitionContext _context;
    private readonly bool _present;
    private readonly bool _animateNavigationBar;
    private readonly bool _moves;
    private readonly float _swing;
    private readonly Vector2 _init;
    private readonly Vector2 _aside;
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
        _init = _rect.Position;
        _moves = present == direction is Direction.PresentFromLeft or Direction.PresentFromRight;
        var isLeft = direction is Direction.PresentFromLeft or Direction.DismissToLeft;
        _aside = _init + new Vector2((isLeft ? -1 : 1) * (_rect.Width - MainPanelShownX), 0);
        _swing = direction is Direction.PresentFromLeft or Direction.DismissToRight
            ? -MainPanelIntermediateX
            : MainPanelIntermediateX;
        if (present && _moves && context.StripView != view)
            context.Wrapper.Rect.TweenLocalPosition(context.Wrapper.Rect.LocalPosition with { X = StripAsideX }, 0.1f);
    }

    public View View { get; }

    public void Begin()
    {
        View.Visible = true;
        if (!_present && _moves)
            CoroutineHost.StartCoroutine(TakeSnapshot());
        else if (_present && _context.StripView == View)
            _context.Wrapper.Active = false;
        if (_present && _moves)
            _context.Container.Active = true;
        _rect.Position = _present && _moves ? _aside : _init;
        if (_present)
            View.ShowOnBar(_animateNavigationBar);
    }

    public void Apply(float phase)
    {
        if (!_moves || _isPendingSnapshot)
            return;
        var time = phase * Length;
        var (first, last) = _present
            ? (Steps.At(time, 0, 2), Steps.At(time, 2, 1))
            : (Steps.At(time, 0, 1), Steps.At(time, 1, 2));
        var (from, over, to) = _present
            ? (_aside.X, _init.X + _swing, _init.X)
            : (_init.X, _init.X - _swing, _aside.X);
        _rect.Position = _init with { X = last > 0 ? float.Lerp(over, to, last) : float.Lerp(from, over, first) };
        _rect.Scale = new(_present ? float.Lerp(SmallScale, 1, last) : float.Lerp(1, SmallScale, first));
    }

    public void Cancel()
    {
        Rest(!_present);
        _snapshot?.Destroy();
    }

    public void Finish()
    {
        Rest(_present);
        if (!_moves)
            return;
        if (_present)
        {
            _context.ReleaseStrip();
            return;
        }

        _context.ShowStrip(View, _snapshot, _aside, SmallScale);
        _context.Container.Active = false;
    }

    private void Rest(bool visible)
    {
        _isOver = true;
        _rect.Position = _init;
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
