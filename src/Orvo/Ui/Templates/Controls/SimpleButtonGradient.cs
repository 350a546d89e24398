namespace Orvo.UI.Visual;

/// <summary>A button with a gradient and a shadow, which it loses while it is disabled.</summary>
public sealed class SimpleButtonGradient : SimpleButton
{
    private Gradient? _gradient;
    private Elevation? _shadow;

    public required RoundedImage Background { get; init; }

    protected override void WakeStep()
    {
        _gradient = Background.Gradient;
        _shadow = Background.Shadow;
        GraphicElements.Add(Background);
        base.WakeStep();
    }

    protected override void UpdateGraphicColor(float seconds)
    {
        if (_gradient is not null)
            Background.Gradient = Disabled ? null : _gradient;
        if (_shadow is not null)
            Background.Shadow = Disabled ? null : _shadow;
        // Changed at once, because the background would otherwise be white for a moment.
        base.UpdateGraphicColor(Disabled && _gradient is not null ? 0 : seconds);
    }
}
