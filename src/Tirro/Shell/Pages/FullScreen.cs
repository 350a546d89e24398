namespace Tirro.Shell;

internal static class FullScreen
{
    /// <summary>Leaves full screen if Escape is pressed. False if it isn't, or the window doesn't fill the screen: then
    /// the key leads back one page.</summary>
    public static bool LeaveByEscape()
    {
        var stage = Stage.Running;
        if (!stage.Host.IsFullScreen || !stage.Keys.IsPressed(Key.Escape))
            return false;
        stage.Host.IsFullScreen = false;
        return true;
    }
}
