namespace Tirro.Shell;

/// <summary>Comes in from the right, and goes out there.</summary>
public sealed class SlideFromRight : Behaviour
{
    /// <summary>In seconds.</summary>
    public float SwitchDuration { get; init; } = 0.3f;

    /// <summary>In widths of the object.</summary>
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

    /// <summary>Otherwise the place of the moment would be taken for the one where the object belongs.</summary>
    private void FinishLast() => Stage.Running.Tweens.Kill(Rect, complete: true);
}
