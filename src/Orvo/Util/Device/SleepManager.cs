namespace Orvo.Core.Utility;

/// <summary>Keeps the screen on while at least one caller needs it. Each push needs a pop.</summary>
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
