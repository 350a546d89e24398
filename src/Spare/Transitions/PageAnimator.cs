namespace Spare;

/// <summary>Animates a page: in the first quarter it shrinks, then it moves, and in the last quarter it grows
/// back.</summary>
public sealed class PageAnimator(
    View view, bool present, PageTransition.Direction direction, float shrink) : ITransitionAnimator
{
    /// <summary>The length of the movement, relative to <see cref="ScaleDuration"/>. The transition decides about the
    /// duration.</summary>
    private const float SlideDuration = 2;

    /// <summary>The length of shrinking, and of growing back.</summary>
    private const float ScaleDuration = 1;

    private readonly RectNode _rect = view.Rect;
    private readonly Vector2 _initialPosition = view.Rect.Position;
    /// <summary>1 if the page is above its final position while it is hidden, or -1 if it is below.</summary>
    private readonly float _verticalSign =
        present == (direction == PageTransition.Direction.PresentFromBottom) ? 1 : -1;

    public View View => view;

    public void Begin() => view.Visible = true;

    public void Apply(float phase)
    {
        var time = phase * (SlideDuration + 2 * ScaleDuration);
        var shrinkage = AnimationStep.GetProgress(time, 0, ScaleDuration)
            - AnimationStep.GetProgress(time, ScaleDuration + SlideDuration, ScaleDuration);
        _rect.Scale = new(1 - shrinkage * shrink / 100);
        var progress = AnimationStep.GetProgress(time, ScaleDuration, SlideDuration);
        var offset = present ? 1 - progress : progress;
        _rect.Position = _initialPosition + new Vector2(0, _verticalSign * _rect.Height * offset);
    }

    public void Cancel() => ResetPage(!present);

    public void Finish() => ResetPage(present);

    private void ResetPage(bool visible)
    {
        _rect.Position = _initialPosition;
        _rect.Scale = Vector2.One;
        view.Visible = visible;
    }
}
