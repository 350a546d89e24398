namespace Spare;

/// <summary>Rotates the screen when its button is pressed, and unlocks it when the button is removed.</summary>
public sealed class OrientationToggle : Component
{
    public void ToggleOrientation()
    {
        if (LayoutManager.IsPortrait)
            LayoutManager.Instance?.LimitAutorotationToLandscape();
        else
            LayoutManager.Instance?.LimitAutorotationToPortrait();
    }

    protected override void DisableStep() => LayoutManager.Instance?.AllowAutorotationToLandscape();
}
