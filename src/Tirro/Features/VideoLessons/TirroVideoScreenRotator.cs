using Tirro.Shell;

namespace Tirro.VideoLessons;

/// <summary>The button for full screen. Full screen also ends with the back button, or when this button
/// disappears.</summary>
public sealed class TirroVideoScreenRotator : Behaviour, IBackHandler
{
    private bool _hasEnteredFullScreen;

    public required Icon Image { get; init; }

    public IconShape Full { get; init; } = Theme.Icon("full-screen");

    public IconShape Minimize { get; init; } = Theme.Icon("full-screen-exit");

    private static IHost Host => Stage.Running.Host;

    public void OnClicked()
    {
        Image.Rect.PunchScale(new(-0.1f), 0.2f, 1, 1);
        Host.IsFullScreen = _hasEnteredFullScreen = !Host.IsFullScreen;
    }

    public bool StepBack()
    {
        if (!_hasEnteredFullScreen || !Host.IsFullScreen)
            return false;
        Host.IsFullScreen = _hasEnteredFullScreen = false;
        return true;
    }

    /// <summary>Updates the icon, since keys also change full screen.</summary>
    protected override void UpdateStep()
    {
        _hasEnteredFullScreen &= Host.IsFullScreen;
        Image.Shape = Host.IsFullScreen ? Minimize : Full;
    }

    protected override void DisableStep() => StepBack();
}
