namespace Orvo.UI.Visual;

/// <summary>A button on a ground of its own. While it can't be used, the ground is plain and lies flat.</summary>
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
        // Without its gradient the ground would be white for a moment.
        base.UpdateGraphicColor(Disabled && _gradient is not null ? 0 : seconds);
    }
}
