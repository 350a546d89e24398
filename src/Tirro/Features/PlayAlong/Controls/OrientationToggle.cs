namespace Tirro.Shell;

/// Turns the window by a button, and gives it free again when the button goes.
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
