namespace Spare;

/// <summary>Slides its object in from the right, and back.</summary>
public sealed class SlideFromRight : Behaviour
{
    /// <summary>The duration of a movement in seconds.</summary>
    public float SwitchDuration { get; init; } = 0.3f;

    /// <summary>The distance of the slide, relative to the object's width.</summary>
    public float SlidePositionMultiplier { get; init; } = 1;

    public void Appear()
    {
        CompleteRunningSlide();
        Object.Active = true;
        var position = Rect.LocalPosition;
        Rect.LocalPosition += SlideOffset;
        Rect.TweenLocalPosition(position, SwitchDuration).Ease(Ease.OutQuint);
    }

    public void Disappear()
    {
        CompleteRunningSlide();
        var position = Rect.LocalPosition;
        Rect.TweenLocalPosition(position + SlideOffset, SwitchDuration).Ease(Ease.OutQuint).Completed(() =>
        {
            Object.Active = false;
            Rect.LocalPosition = position;
        });
    }

    private Vector2 SlideOffset => new(Rect.Width * SlidePositionMultiplier, 0);

    /// <summary>Completes the running movement. Its current position would otherwise be taken for the final
    /// one.</summary>
    private void CompleteRunningSlide() => Stage.Running.Tweens.Kill(Rect, complete: true);
}
