namespace Tirro.Shell;

/// <summary>Whoever fills the screen expects the window back from Escape, and only then the page before.</summary>
internal static class FullScreen
{
    /// <summary>False where Escape isn't pressed, or has nothing to give back.</summary>
    public static bool LeaveByEscape()
    {
        var stage = Stage.Running;
        if (!stage.Host.IsFullScreen || !stage.Keys.IsPressed(Key.Escape))
            return false;
        stage.Host.IsFullScreen = false;
        return true;
    }
}
