using Orvo.Core.Utility;

namespace Orvo.UI;

/// <summary>Keeps the screen on while its page is in use, and for five minutes after that, since a user who reads or
/// tries something touches neither mouse nor keys.</summary>
public class DisableSleepBehavior : Behaviour
{
    private const double SecondsAfterUse = 5 * 60;

    private double _lastUse;
    private bool _isAwake;

    /// <summary>Returns whether the page is in use. By default it is, as long as it is open.</summary>
    public Func<bool> IsInUse { get; init; } = static () => true;

    protected override void EnableStep()
    {
        _lastUse = Stage.Running.Clock.UnscaledTime;
        KeepAwake(true);
    }

    protected override void UpdateStep()
    {
        var now = Stage.Running.Clock.UnscaledTime;
        if (IsInUse())
            _lastUse = now;
        KeepAwake(now - _lastUse < SecondsAfterUse);
    }

    protected override void DisableStep() => KeepAwake(false);

    private void KeepAwake(bool isAwake)
    {
        if (isAwake == _isAwake)
            return;
        _isAwake = isAwake;
        if (isAwake)
            SleepManager.PushSleepLock();
        else
            SleepManager.PopSleepLock();
    }
}
