namespace Tirro.Shell;

/// <summary>Slides its object in from the right, and back.</summary>
public sealed class SlideFromRight : Behaviour
{
    public float SwitchDuration { get; init; } = 0.3f;

    /// <summary>The distance, relative to the object's width.</summary>
    public float SlidePositionMultiplier { get; init; } = 1;

    public void Appear()
    {
        FinishLast();
        Object.Active = true;
        var place = Rect.LocalPosition;
        Rect.LocalPosition += Way;
        Rect.TweenLocalPosition(place, SwitchDuration).Ease(Ease.OutQuint);
    }

    public void Disappear()
    {
        FinishLast();
        var place = Rect.LocalPosition;
        Rect.TweenLocalPosition(place + Way, SwitchDuration).Ease(Ease.OutQuint).Completed(() =>
        {
            Object.Active = false;
            Rect.LocalPosition = place;
        });
    }

    private Vector2 Way => new(Rect.Width * SlidePositionMultiplier, 0);

    /// <summary>Completes the running movement. Its current position would otherwise be taken for the final
    /// one.</summary>
    private void FinishLast() => Stage.Running.Tweens.Kill(Rect, complete: true);
}
