using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>Slides views in from an edge and out over one.</summary>
public sealed class SlideTransition : BasicTransition
{
    public enum Direction
    {
        PresentFromLeftDismissToLeft,
        PresentFromLeftDismissToRight,
        PresentFromRightDismissToRight,
        PresentFromRightDismissToLeft,
        PresentFromTopDismissToTop,
        PresentFromTopDismissToBottom,
        PresentFromBottomDismissToBottom,
        PresentFromBottomDismissToTop,
    }

    public Direction SlideDirection { get; init; } = Direction.PresentFromRightDismissToRight;

    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new SlideAnimator(view, true, SlideDirection switch
        {
            Direction.PresentFromLeftDismissToLeft or Direction.PresentFromLeftDismissToRight => -Vector2.UnitX,
            Direction.PresentFromRightDismissToRight or Direction.PresentFromRightDismissToLeft => Vector2.UnitX,
            Direction.PresentFromTopDismissToTop or Direction.PresentFromTopDismissToBottom => Vector2.UnitY,
            _ => -Vector2.UnitY,
        }, EnableNavigationBarAnimations);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new SlideAnimator(view, false, SlideDirection switch
        {
            Direction.PresentFromLeftDismissToLeft or Direction.PresentFromRightDismissToLeft => -Vector2.UnitX,
            Direction.PresentFromRightDismissToRight or Direction.PresentFromLeftDismissToRight => Vector2.UnitX,
            Direction.PresentFromTopDismissToTop or Direction.PresentFromBottomDismissToTop => Vector2.UnitY,
            _ => -Vector2.UnitY,
        }, false);

    private sealed class SlideAnimator : ITransitionAnimator
    {
        private readonly RectNode _rect;
        private readonly Vector2 _edge;
        private readonly bool _present;
        private readonly bool _animateBar;

        public SlideAnimator(View view, bool present, Vector2 edge, bool animateBar)
        {
            View = view;
            _rect = view.RectTransform
                ?? throw new InvalidOperationException($"{view.Object.Name} has no place to slide from.");
            _present = present;
            _edge = edge;
            _animateBar = animateBar;
            _rect.Position = Vector2.Zero;
        }

        public View View { get; }

        public void Begin()
        {
            View.Visible = true;
            Apply(0);
            if (_present)
                View.ShowOnBar(_animateBar);
        }

        /// <summary>Uses the current size, because the window may be resized meanwhile.</summary>
        public void Apply(float phase) =>
            _rect.Position = _rect.Size * _edge * (_present ? 1 - Eased(phase) : Eased(phase));

        public void Cancel() => Reset(visible: !_present);

        public void Finish() => Reset(visible: _present);

        private void Reset(bool visible)
        {
            _rect.Position = Vector2.Zero;
            View.Visible = visible;
        }
    }
}
