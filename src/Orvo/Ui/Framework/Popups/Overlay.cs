/*
 * Each call to the static method makes a new message from the template, moves it to the front and
 * fills it in. The message holds its two callbacks until a click on either button starts its
 * disappearance and runs the matching one.
 */
namespace Orvo.UI;

/// <summary>A message above everything else, with buttons.</summary>
public sealed class Overlay : Behaviour
{
    private Action? _onConfirm;
    private Action? _onClose;
    /// <summary>
    /// Isn't set back to false, so an instance serves for one message only.
    /// </summary>
    private bool _isDismissed;

    public required TextLabel BodyTextField { get; set; }

    public required Button ConfirmButton { get; set; }

    public required TextLabel ConfirmText { get; set; }

    public required Button CloseButton { get; set; }

    public required SimpleAnimator Animator { get; set; }

    /// <summary>Shows a message. Without a label there is no confirm button.</summary>
    public void Show(
        string body, string? confirmLabel = null, Action? onConfirm = null, bool allowClose = false,
        Action? onClose = null)
    {
        BodyTextField.Text = body;
        ConfirmText.Text = confirmLabel ?? "";
        // Only null hides the button; an empty label leaves it active without text.
        ConfirmButton.Object.Active = confirmLabel is not null;
        CloseButton.Object.Active = allowClose;
        _onConfirm = onConfirm;
        _onClose = onClose;
        Animator.Appear();
    }

    protected override void WakeStep()
    {
        // The lambdas read the callback fields at the click, so listeners added before these are
        // set still run the right ones.
        ConfirmButton.Clicked.AddListener(() => Dismiss(_onConfirm));
        CloseButton.Clicked.AddListener(() => Dismiss(_onClose));
    }

    /// <summary>Closes the message. Further clicks while it disappears are ignored.</summary>
    private void Dismiss(Action? callback)
    {
        if (_isDismissed)
            return;
        _isDismissed = true;
        // Comes before the callback, so that an exception there can't keep the message from
        // disappearing.
        Animator.Disappear(Object.Destroy);
        callback?.Invoke();
    }
}

/// <summary>Shows messages above everything else.</summary>
public sealed class OverlayManager : SingletonBehaviour<OverlayManager>
{
    public required Template<Overlay> OverlayTemplate { get; init; }

    public required SceneObject OverlayDisplayContainer { get; init; }

    public static void ShowOverlay(
        string body, string? confirmLabel = null, Action? onConfirm = null, bool allowClose = false,
        Action? onClose = null)
    {
        // Without a manager the message is dropped, and neither callback runs.
        if (Instance is not { } manager)
            return;
        var overlay = manager.OverlayTemplate.Make(manager.OverlayDisplayContainer);
        overlay.Object.MoveToFront();
        overlay.Show(body, confirmLabel, onConfirm, allowClose, onClose);
    }
}
