using Orvo.Core.Utility;

namespace Tirro.Shell;

/// The screen stays awake while this is enabled.
public sealed class SleepBlocker : Behaviour
{
    protected override void EnableStep() => SleepManager.PushSleepLock();

    protected override void DisableStep() => SleepManager.PopSleepLock();
}
