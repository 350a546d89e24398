/*
 * Shows a text that fades and grows in at a world position, and fades and shrinks before its
 * object is destroyed. Show makes an instance from a template and initializes it, which also
 * starts the timer that calls Hide. Hide may be called earlier by other code.
 */
namespace Tirro.UI;

/// <summary>A short text at a position, which disappears after some seconds. Its object needs a group.</summary>
public sealed class Tooltip : Behaviour
{
    private Sequence? _autoHideSequence;

    public TextLabel? TextComponent { get; init; }

    /// <summary>The seconds until it hides; 0 keeps it.</summary>
    public float AutoHideDelay { get; init; } = 3;

    public float FadeInDuration { get; init; } = 0.2f;

    public float FadeOutDuration { get; init; } = 0.15f;

    private Group CanvasGroup =>
        Object.Get<Group>() ?? throw new InvalidOperationException($"{Object.Name} is a tooltip without a group.");

    public static Tooltip Show(Template<Tooltip> template, SceneObject parent, string message, Vector2 worldPosition)
    {
        var tooltip = template.Make(parent);
        tooltip.Initialize(message, worldPosition);
        return tooltip;
    }

    public void Hide()
    {
        // Stops the timer, so that it can't call Hide again after an early call.
        _autoHideSequence?.Kill();
        FadeAndScale(0, FadeOutDuration, Ease.InQuad, Ease.InBack).Completed(Object.Destroy);
    }

    protected override void DestroyStep() => _autoHideSequence?.Kill();

    private void Initialize(string message, Vector2 worldPosition)
    {
        TextComponent?.Text = message;
        Rect.WorldPosition = worldPosition;
        // Starts invisible and at scale zero, since the animation below runs from the current
        // values to 1.
        CanvasGroup.Alpha = 0;
        Rect.Scale = Vector2.Zero;
        FadeAndScale(1, FadeInDuration, Ease.OutQuad, Ease.OutBack);
        if (AutoHideDelay > 0)
            _autoHideSequence = new Sequence(this).Wait(AutoHideDelay).Call(Hide);
    }

    private Tween FadeAndScale(float to, float seconds, Ease fade, Ease grow)
    {
        var group = CanvasGroup;
        group.TweenAlpha(to, seconds).Ease(fade);
        // Only the scale tween is returned, and Hide destroys the object when it completes. The
        // fade has the same duration, so it isn't cut short.
        return Rect.TweenScale(to, seconds).Ease(grow);
    }
}
