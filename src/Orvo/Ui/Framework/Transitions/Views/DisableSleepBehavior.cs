using Orvo.Core.Utility;

namespace Orvo.UI;

/// <summary>The screen stays awake while this is enabled.</summary>
public class DisableSleepBehavior : Behaviour
{
    protected override void EnableStep() => SleepManager.PushSleepLock();

    protected override void DisableStep() => SleepManager.PopSleepLock();
}
