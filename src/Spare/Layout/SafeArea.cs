namespace Orvo.UI;

/// <summary>Keeps its object inside the safe area of the screen. Its parent has to fill the screen.</summary>
public sealed class SafeArea : LifecycleBehaviour, ISizeListener
{
    private Region _currentSafeArea;

    public bool ApplyToWidth { get; init; }

    public bool ApplyToHeight { get; init; }

    /// <summary>The safe area in pixels.</summary>
    public static Region ScreenSafeArea
    {
        get
        {
            var surface = Stage.Running.Surface;
            var insets = Stage.Running.Surface.SafeAreaInsets;
            return new(
                insets.Left, insets.Bottom, surface.Width - insets.Total(0), surface.Height - insets.Total(1));
        }
    }

    public void SizeChanged()
    {
        if (LayoutManager.Ready.IsResolved)
            Refresh();
    }

    /// <summary>Updates the object if the safe area has changed.</summary>
    public void Refresh()
    {
        if (ScreenSafeArea != _currentSafeArea)
            ForceRefresh();
    }

    /// <summary>Updates the object in any case.</summary>
    public void ForceRefresh()
    {
        var area = ScreenSafeArea;
        var screen = Stage.Running.Surface.Size;
        _currentSafeArea = area;
        Vector2 min = new(area.X / screen.X, area.Y / screen.Y);
        var max = min + area.Size / screen;
        Rect.AnchorMin = new(ApplyToWidth ? min.X : 0, ApplyToHeight ? min.Y : 0);
        Rect.AnchorMax = new(ApplyToWidth ? max.X : 1, ApplyToHeight ? max.Y : 1);
        Log.Format("New safe area applied to {0}: x={1}, y={2}, w={3}, h={4} on full extents w={5}, h={6}",
            Object.Name, area.X, area.Y, area.Width, area.Height, screen.X, screen.Y);
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        LayoutManager.Ready.Then(() =>
        {
            if (Exists)
                ForceRefresh();
        });
    }
}
