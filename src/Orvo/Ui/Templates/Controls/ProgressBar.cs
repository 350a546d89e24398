namespace Orvo.UI.Visual;

/// <summary>Shows how far something is, and behind it how far something else is. Values are percentages.</summary>
public sealed class ProgressBar : BasicUIComponent, ISlider
{
    private float _progress;
    private float _secondaryProgress;

    /// <summary>Stretched from the left edge of their parent.</summary>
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
            Show(ProgressDisplay, value);
        }
    }

    public float SecondaryProgress
    {
        get => _secondaryProgress;
        set
        {
            _secondaryProgress = value;
            Show(SecondaryProgressDisplay, value);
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
        Show(ProgressDisplay, _progress);
        Show(SecondaryProgressDisplay, _secondaryProgress);
    }

    /// <summary>Stretched and not scaled, so that its ends stay round.</summary>
    private void Show(RectNode? display, float value)
    {
        display?.AnchorMin = Vector2.Zero;
        display?.AnchorMax = new(Math.Clamp(value, MinimumValue, MaximumValue) / 100, 1);
    }
}
