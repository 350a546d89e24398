namespace Tirro.PlayAlong;

/// <summary>The face of the play button while the song pauses. It fades in over the pause icon.</summary>
internal sealed class TirrookePauseContent : Behaviour
{
    private const float FadeSeconds = 0.1f;

    public required Group CanvasGroup { get; init; }

    public void Show()
    {
        Object.Active = true;
        Fade(1);
    }

    public void Hide() => Fade(0).Completed(() => Object.Active = false);

    /// <summary>Shows the face at once, without a fade.</summary>
    public void Enable() => Object.Active = true;

    public void Disable() => Object.Active = false;

    private Tween Fade(float alpha)
    {
        Stage.Running.Tweens.Kill(CanvasGroup);
        return CanvasGroup.TweenAlpha(alpha, FadeSeconds);
    }
}
