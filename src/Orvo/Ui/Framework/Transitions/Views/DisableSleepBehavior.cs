using Orvo.Core.Utility;

namespace Orvo.UI;

/// <summary>Keeps the screen on while it is enabled.</summary>
public class DisableSleepBehavior : Behaviour
{
    protected override void EnableStep() => SleepManager.PushSleepLock();

    protected override void DisableStep() => SleepManager.PopSleepLock();
}
