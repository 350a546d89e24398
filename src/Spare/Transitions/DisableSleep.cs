/*
 * Holds one sleep lock from the view's OnDidAppear until its OnWillDisappear or the destruction of
 * this component, whichever comes first.
 */
using Orvo.Core.Utility;

namespace Orvo.UI;

/// <summary>Keeps the screen on while the view on the same object is shown.</summary>
public sealed class DisableSleep : LifecycleBehaviour
{
    /// <summary>
    /// Pairs each push with one pop: a repeated appearance pushes no second lock, and destruction
    /// after disappearing pops nothing more.
    /// </summary>
    private bool _isHolding;

    protected override void WakeStep()
    {
        base.WakeStep();
        if (Object.Get<View>() is not { } view)
        {
            Log.Warning("DisableSleep requires a view to function");
            return;
        }

        SubscribeUntilDestroy(view.OnDidAppear, KeepScreenOn);
        SubscribeUntilDestroy(view.OnWillDisappear, AllowSleep);
        InvokeOnDestroy(AllowSleep);
    }

    private void KeepScreenOn()
    {
        if (_isHolding)
            return;
        _isHolding = true;
        SleepManager.PushSleepLock();
    }

    private void AllowSleep()
    {
        if (!_isHolding)
            return;
        _isHolding = false;
        SleepManager.PopSleepLock();
    }
}
