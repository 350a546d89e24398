namespace Orvo.UI.Visual;

/// <summary>Shows a progress in percent, and behind it a secondary one.</summary>
public sealed class ProgressBar : BasicUIComponent, ISlider
{
    private float _progress;
    private float _secondaryProgress;

    /// <summary>The bar of the progress, which is stretched from the left edge of its parent.</summary>
    public RectNode? ProgressDisplay { get; init; }

    public RectNode? SecondaryProgressDisplay { get; init; }

    public float MinimumValue { get; init; }

    public float MaximumValue { get; init; } = 100;

    public SceneEvent<float> OnValueChanged { get; init; } = new();

    public float Progress
    {
        get => _progress;
        set
        {
            _progress = value;
            SetWidth(ProgressDisplay, value);
        }
    }

    public float SecondaryProgress
    {
        get => _secondaryProgress;
        set
        {
            _secondaryProgress = value;
            SetWidth(SecondaryProgressDisplay, value);
        }
    }

    public void Set(float value, bool sendCallback)
    {
        Progress = Math.Clamp(value, MinimumValue, MaximumValue);
        if (sendCallback)
            OnValueChanged.Raise(_progress);
    }

    protected override void WakeStep()
    {
        SetWidth(ProgressDisplay, _progress);
        SetWidth(SecondaryProgressDisplay, _secondaryProgress);
    }

    /// <summary>Makes the bar as wide as this percentage. Changes the anchors instead of the scale, so that its ends
    /// stay round.</summary>
    private void SetWidth(RectNode? display, float value)
    {
        display?.AnchorMin = Vector2.Zero;
        display?.AnchorMax = new(Math.Clamp(value, MinimumValue, MaximumValue) / 100, 1);
    }
}
