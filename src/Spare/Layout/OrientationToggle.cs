namespace Tirro.Shell;

/// <summary>Turns the window by a button, and gives it free again when the button goes.</summary>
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
