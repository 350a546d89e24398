/*
 * Builds one animator for the view that comes and one for the view that goes, each with the edge
 * that SlideDirection gives it. An animator moves its view's rectangle between the resting
 * position, zero, and a place one full view size away towards that edge. Begin has to come before
 * the phases, and Cancel or Finish puts the rectangle back to zero and decides whether the view
 * stays visible.
 */
using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>Slides the new view in from one edge of the screen, and the old one out to an edge.</summary>
public sealed class SlideTransition : BasicTransition
{
    /// <summary>The edge from which a view comes, and the edge to which it goes.</summary>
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

    /// <summary>
    /// Only the "from" half of the direction counts here. Positive y is the top, and the last arm
    /// takes both directions that start at the bottom.
    /// </summary>
    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new SlideAnimator(view, true, SlideDirection switch
        {
            Direction.PresentFromLeftDismissToLeft or Direction.PresentFromLeftDismissToRight => -Vector2.UnitX,
            Direction.PresentFromRightDismissToRight or Direction.PresentFromRightDismissToLeft => Vector2.UnitX,
            Direction.PresentFromTopDismissToTop or Direction.PresentFromTopDismissToBottom => Vector2.UnitY,
            _ => -Vector2.UnitY,
        }, EnableNavigationBarAnimations);

    /// <summary>
    /// Only the "to" half counts here, so PresentFromLeftDismissToRight gives positive x. The last
    /// false has no effect, since only a new view is shown on the bar.
    /// </summary>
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
        /// <summary>
        /// A unit vector towards the edge, which Apply multiplies by the size. With a width of 400
        /// and the right edge, phase 0.25 eases to 0.1, which puts a new view at x = 360 and an old
        /// one at x = 40.
        /// </summary>
        private readonly Vector2 _edge;
        private readonly bool _isNewView;
        private readonly bool _animatesBar;

        public SlideAnimator(View view, bool isNewView, Vector2 edge, bool animatesBar)
        {
            View = view;
            _rect = view.RectTransform
                ?? throw new InvalidOperationException($"{view.Object.Name} has no rectangle that could slide.");
            _isNewView = isNewView;
            _edge = edge;
            _animatesBar = animatesBar;
            _rect.Position = Vector2.Zero;
        }

        public View View { get; }

        public void Begin()
        {
            View.Visible = true;
            // Moves a new view out to its edge before its first phase arrives, so that it doesn't
            // show at its resting place. An old view stays at zero.
            Apply(0);
            if (_isNewView)
                View.ShowOnBar(_animatesBar);
        }

        // Uses the current size, because the window may be resized meanwhile.
        public void Apply(float phase) =>
            _rect.Position = _rect.Size * _edge * (_isNewView ? 1 - Eased(phase) : Eased(phase));

        public void Cancel() => Reset(visible: !_isNewView);

        public void Finish() => Reset(visible: _isNewView);

        /// <summary>
        /// A hidden view goes back to zero too, so that it isn't left beyond the edge when
        /// something shows it again without a slide.
        /// </summary>
        private void Reset(bool visible)
        {
            _rect.Position = Vector2.Zero;
            View.Visible = visible;
        }
    }
}
