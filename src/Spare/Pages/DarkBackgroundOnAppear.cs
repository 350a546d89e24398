/*
 * Pushes a dark background once the page's transition has ended, and pops it before the page
 * starts to leave.
 */
namespace Spare;

/// <summary>Darkens the background while the page on the same object is shown.</summary>
public sealed class DarkBackgroundOnAppear : Component, IViewLifecycle
{
    private bool _isShown;

    public required CameraBackgroundSwap BackgroundSwap { get; init; }

    public bool IsShown
    {
        get => _isShown;
        set
        {
            // Ignoring an unchanged value pairs each pop with one push: WillDisappear followed by
            // DestroyStep pops only once.
            if (value == _isShown)
                return;
            _isShown = value;
            if (value)
                BackgroundSwap.PushDarkBackground();
            else
                BackgroundSwap.PopDarkBackground();
        }
    }

    public Promise WillAppear() => Promise.Resolved();

    public void DidAppear() => IsShown = true;

    public Promise WillDisappear()
    {
        IsShown = false;
        return Promise.Resolved();
    }

    public void DidDisappear() { }

    /// <summary>
    /// Undoes the push if the object is destroyed while shown.
    /// </summary>
    protected override void DestroyStep() => IsShown = false;
}
