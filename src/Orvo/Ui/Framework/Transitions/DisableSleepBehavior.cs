using Orvo.Core.Utility;

namespace Orvo.UI;

/// The screen stays awake while this is enabled.
public class DisableSleepBehavior : Behaviour
{
    protected override void EnableStep() => SleepManager.PushSleepLock();

    protected override void DisableStep() => SleepManager.PopSleepLock();
}
