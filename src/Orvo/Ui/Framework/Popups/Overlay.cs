namespace Orvo.UI;

/// <summary>A message on top of everything, with what can be done about it.</summary>
public sealed class Overlay : Behaviour
{
    private Action? _onConfirm;
    private Action? _onClose;
    private bool _isDismissed;

    public required TextLabel BodyTextField { get; set; }

    public required Button ConfirmButton { get; set; }

    public required TextLabel ConfirmText { get; set; }

    public required Button CloseButton { get; set; }

    public required SimpleAnimator Animator { get; set; }

    /// <summary>Without a label there is no button to confirm.</summary>
    public void Show(
        string body, string? confirmLabel = null, Action? onConfirm = null, bool allowClose = false,
        Action? onClose = null)
    {
        BodyTextField.Text = body;
        ConfirmText.Text = confirmLabel ?? "";
        ConfirmButton.Object.Active = confirmLabel is not null;
        CloseButton.Object.Active = allowClose;
        _onConfirm = onConfirm;
        _onClose = onClose;
        Animator.Appear();
    }

    protected override void WakeStep()
    {
        ConfirmButton.Clicked.AddListener(() => Dismiss(_onConfirm));
        CloseButton.Clicked.AddListener(() => Dismiss(_onClose));
    }

    /// <summary>Once, however often somebody clicks while it disappears.</summary>
    private void Dismiss(Action? then)
    {
        if (_isDismissed)
            return;
        _isDismissed = true;
        Animator.Disappear(Object.Destroy);
        then?.Invoke();
    }
}

public sealed class OverlayManager : SingletonBehaviour<OverlayManager>
{
    public required Template<Overlay> OverlayTemplate { get; init; }

    public required SceneObject OverlayDisplayContainer { get; init; }

    public static void ShowOverlay(
        string body, string? confirmLabel = null, Action? onConfirm = null, bool allowClose = false,
        Action? onClose = null)
    {
        if (Instance is not { } manager)
            return;
        var overlay = manager.OverlayTemplate.Make(manager.OverlayDisplayContainer);
        overlay.Object.MoveToFront();
        overlay.Show(body, confirmLabel, onConfirm, allowClose, onClose);
    }
}
