namespace Orvo.UI;

/// <summary>A veil between the page and what is shown above it, such as a popup. It is shown as long as at least one
/// caller needs it.</summary>
public abstract class BackgroundBlurBase : BasicBehaviour
{
    private int _veilCount;
    private int _spinnerCount;

    public SceneEvent WillBlur { get; } = new();

    public SceneEvent WillUnblur { get; } = new();

    /// <summary>Whether the veil is shown.</summary>
    public bool Blurred => _veilCount > 0;

    /// <summary>The duration of showing or hiding the veil, in seconds.</summary>
    public abstract float TransitionDuration { get; }

    /// <summary>Shows the veil. Subclasses decide how; the page doesn't have to be blurred.</summary>
    public abstract Promise Blur();

    public abstract Promise Unblur();

    public virtual void SetSpinnerVisibility(bool visible) { }

    /// <summary>Shows the veil until <see cref="PopVeil()"/> was called as often as this method.</summary>
    public void PushVeil() => PushVeil(spinner: false);

    /// <summary>Shows the veil, with a spinner if <paramref name="spinner"/> is set, until the matching call of <see
    /// cref="PopVeil(bool)"/>, which needs the same value.</summary>
    public void PushVeil(bool spinner)
    {
        if (_veilCount++ == 0)
        {
            WillBlur.Raise();
            Blur();
        }

        Object.Active = true;
        if (spinner && _spinnerCount++ == 0)
            SetSpinnerVisibility(true);
    }

    public void PopVeil() => PopVeil(spinner: false);

    public void PopVeil(bool spinner)
    {
        if (_veilCount > 0 && --_veilCount == 0)
        {
            WillUnblur.Raise();
            Unblur().WhenSettled(DeactivateIfUnused);
        }

        if (spinner && _spinnerCount > 0 && --_spinnerCount == 0)
            SetSpinnerVisibility(false);
    }

    /// <summary>Deactivates the object after the veil has faded out, unless it was requested again meanwhile.</summary>
    private void DeactivateIfUnused()
    {
        if (!Blurred && Exists)
            Object.Active = false;
    }
}

/// <summary>Darkens the page, and shows a spinner while something is loading.</summary>
public sealed class BackgroundVeil : BackgroundBlurBase
{
    private bool _isInitialized;

    public required Graphic Veil { get; init; }

    public float MaximumAlpha { get; init; } = 0.5f;

    /// <summary>The duration of a fade in seconds.</summary>
    public float Duration { get; init; } = 0.25f;

    public Group? Spinner { get; init; }

    public override float TransitionDuration => Duration;

    public override Promise Blur()
    {
        if (!_isInitialized)
            Veil.Colour = Veil.Colour.WithAlpha(0);
        _isInitialized = true;
        Veil.Enabled = true;
        return Fade(MaximumAlpha);
    }

    public override Promise Unblur() => _isInitialized ? Fade(0) : Promise.Resolved();

    public override void SetSpinnerVisibility(bool visible)
    {
        if (Spinner is not { } spinner)
            return;
        if (visible && !spinner.Object.Active)
        {
            spinner.Alpha = 0;
            spinner.TweenAlpha(1, Duration);
        }

        spinner.Object.Active = visible;
    }

    private Promise Fade(float alpha)
    {
        Promise promise = new();
        Stage.Running.Tweens.Kill(Veil);
        Veil.TweenAlpha(alpha, Duration).Completed(promise.Resolve).Killed(promise.Cancel);
        return promise;
    }
}
