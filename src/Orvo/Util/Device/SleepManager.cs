namespace Orvo.Core.Utility;

/// <summary>Keeps the screen awake while anybody needs it. Every push has its pop.</summary>
public static class SleepManager
{
    public static void PushSleepLock()
    {
        Stage.GetState<State>().Count++;
        Stage.Running.Host.KeepAwake(true);
    }

    public static void PopSleepLock()
    {
        if (Stage.GetState<State>().Count-- == 1)
            Stage.Running.Host.KeepAwake(false);
    }

    private sealed class State
    {
        public int Count { get; set; }
    }
}
