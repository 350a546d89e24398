namespace Tirro.Shell;

/// <summary>Animates a page: in the first quarter it shrinks, then it moves, and in the last quarter it grows
/// back.</summary>
public sealed class PageAnimator(
    View view, bool present, PageTransition.Direction direction, float shrink) : ITransitionAnimator
{
    private const float SlideDuration = 2;
    private const float ScaleDuration = 1;

    private readonly RectNode _rect = view.Rect;
    private readonly Vector2 _initialPosition = view.Rect.Position;
    private readonly float _side = present == (direction == PageTransition.Direction.PresentFromBottom) ? 1 : -1;

    public View View => view;

    public void Begin() => view.Visible = true;

    public void Apply(float phase)
    {
        var time = phase * (SlideDuration + 2 * ScaleDuration);
        var shrinkage = Steps.GetProgress(time, 0, ScaleDuration)
            - Steps.GetProgress(time, ScaleDuration + SlideDuration, ScaleDuration);
        _rect.Scale = new(1 - shrinkage * shrink / 100);
        var progress = Steps.GetProgress(time, ScaleDuration, SlideDuration);
        var offset = present ? 1 - progress : progress;
        _rect.Position = _initialPosition + new Vector2(0, _side * _rect.Height * offset);
    }

    public void Cancel() => Reset(!present);

    public void Finish() => Reset(present);

    private void Reset(bool visible)
    {
        _rect.Position = _initialPosition;
        _rect.Scale = Vector2.One;
        view.Visible = visible;
    }
}
