namespace Orvo.UI.Visual;

/// <summary>Shows one icon while the toggle on its object is on, and another while it is off.</summary>
public sealed class ToggleImageSwitcher : Component
{
    private Toggle? _toggle;

    public required Icon TargetImage { get; init; }

    public required IconShape OnImage { get; init; }

    public required IconShape OffImage { get; init; }

    /// <summary>Sets the icon. Bound to the toggle's event, but can also be called by others.</summary>
    public void OnToggleStateChanged(bool isOn)
    {
        TargetImage.Shape = isOn ? OnImage : OffImage;
        _toggle?.SetWithoutEvent(isOn);
    }

    protected override void WakeStep()
    {
        _toggle = Object.GetOrAdd<Toggle>();
        OnToggleStateChanged(_toggle.IsOn);
    }
}
