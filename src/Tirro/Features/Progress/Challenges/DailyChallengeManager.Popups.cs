namespace Tirro.Learning;

using Orvo.Core;

/// The popup of the daily challenge, one at a time. Toasts wait until it has gone.
public sealed partial class DailyChallengeManager
{
    private bool _isPopupPending;

    /// Shows how far each chest is. Without one nothing is shown.
    public Func<SceneObject>? UpdatePopup { get; init; }

    /// Only opens the chests that are full.
    public Func<SceneObject>? ClaimPopup { get; init; }

    public void ShowDailyChallengeUpdatePopup(bool popUrlOnDismiss = false) =>
        Show(UpdatePopup, popUrlOnDismiss).LogErrors();

    public void ShowDailyChallengeClaimOnly() => Show(ClaimPopup, popUrlOnDismiss: false).LogErrors();

    private async Task Show(Func<SceneObject>? template, bool popUrlOnDismiss)
    {
        if (template is null || _isPopupPending)
            return;
        _isPopupPending = true;
        ProgressionManager.Instance?.SetToastHidden();
        try
        {
            var popups = await PopupManager.Service;
            await PopupManager.WaitForPendingPopups;
            if (!Exists)
                return;
            var popup = template();
            var dismissed = popup.GetBelow<IDismissible>(withInactive: true)?.Dismissed
                ?? throw new InvalidOperationException($"{popup.Name} can't be dismissed.");
            popups.Enqueue(popup, dismissed.Then(static _ => { }));
            await dismissed;
        }
        finally
        {
            _isPopupPending = false;
            ProgressionManager.Instance?.SetToastVisible();
        }

        if (popUrlOnDismiss)
            await RouterSingleton.PopUrl();
    }
}
