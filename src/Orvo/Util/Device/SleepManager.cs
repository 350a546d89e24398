namespace Orvo.Core.Utility;

/// Keeps the screen awake while anybody needs it. Every push has its pop.
public static class SleepManager
{
    private static int _counter;

    public static void PushSleepLock()
    {
        _counter++;
        Stage.Running.Host.KeepAwake(true);
    }

    public static void PopSleepLock()
    {
        if (_counter-- == 1)
            Stage.Current?.Host.KeepAwake(false);
    }

    internal static void Reset() => _counter = 0;
}
