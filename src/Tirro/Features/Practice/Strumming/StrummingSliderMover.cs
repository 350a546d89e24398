namespace Tirro.Practice;

/// <summary>A bar that grows while a strumming pattern plays. The dot at its end keeps its size.</summary>
public sealed class StrummingSliderMover : ChordSliderMover
{
    private Vector2 _headOriginalScale;
    private Vector2 _secondHeadOriginalScale;

    /// <summary>The dot at the end of the bar.</summary>
    public RectNode? SliderHead { get; init; }

    /// <summary>Another dot, which moves sideways with the first one.</summary>
    public RectNode? SecondSliderHead { get; init; }

    protected override void WakeStep()
    {
        _headOriginalScale = SliderHead?.Scale ?? Vector2.One;
        _secondHeadOriginalScale = SecondSliderHead?.Scale ?? Vector2.One;
    }

    protected override void UpdateStep()
    {
        base.UpdateStep();
        if (Progress <= 0)
            return;
        KeepScale(SliderHead, _headOriginalScale);
        KeepScale(SecondSliderHead, _secondHeadOriginalScale);
        if (SliderHead is not null)
        {
            SecondSliderHead?.LocalPosition =
                new(SliderHead.LocalPosition.X, SecondSliderHead.LocalPosition.Y);
        }
    }

    private void KeepScale(RectNode? head, Vector2 scale) =>
        head?.Scale = new(scale.X / SliderMover.Scale.X, scale.Y);
}
