namespace Tirro.Shell;

/// <summary>Animates a page: in the first quarter it shrinks, then it moves, and in the last quarter it grows
/// back.</summary>
public sealed class PageAnimator(
    View view, bool present, PageTransition.Direction direction, float shrink) : ITransitionAnimator
{
    private const float SlideDuration = 2;
    private const float ScaleDuration = 1;

    private readonly RectNode _rect = view.Rect;
    private readonly Vector2 _init = view.Rect.Position;
    private readonly float _side = present == (direction == PageTransition.Direction.PresentFromBottom) ? 1 : -1;

    public View View => view;

    public void Begin() => view.Visible = true;

    public void Apply(float phase)
    {
        var time = phase * (SlideDuration + 2 * ScaleDuration);
        var small = Steps.At(time, 0, ScaleDuration) - Steps.At(time, ScaleDuration + SlideDuration, ScaleDuration);
        _rect.Scale = new(1 - small * shrink / 100);
        var way = Steps.At(time, ScaleDuration, SlideDuration);
        var gone = present ? 1 - way : way;
        _rect.Position = _init + new Vector2(0, _side * _rect.Height * gone);
    }

    public void Cancel() => Rest(!present);

    public void Finish() => Rest(present);

    private void Rest(bool visible)
    {
        _rect.Position = _init;
        _rect.Scale = Vector2.One;
        view.Visible = visible;
    }
}
