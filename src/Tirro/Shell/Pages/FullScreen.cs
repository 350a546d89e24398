namespace Tirro.Shell;

/// <summary>Decides what the Escape key does while the window fills the screen.</summary>
internal static class FullScreen
{
    /// <summary>Leaves full screen if Escape was pressed. Returns false if there was nothing to leave, so that the key
    /// goes back one page instead.</summary>
    public static bool TryLeaveByEscape()
    {
        var stage = Stage.Running;
        if (!stage.Host.IsFullScreen || !stage.Keys.IsPressed(Key.Escape))
            return false;
        stage.Host.IsFullScreen = false;
        return true;
    }
}
