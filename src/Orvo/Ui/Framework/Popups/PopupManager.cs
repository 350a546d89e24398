using Modules.Init;

namespace Orvo.UI;

/// <summary>Shows popups one at a time, in the order in which they were enqueued.</summary>
public sealed class PopupManager : SingletonServiceBehaviour<PopupManager>
{
    private readonly List<QueueItem> _queue = [];
    private QueueItem? _currentItem;
    private Promise _waitForPendingPopups = Promise.Resolved();
    private bool _needToUnlockRotation;

    /// <summary>The control that had the keyboard focus before the first popup, and gets it back after the last
    /// one.</summary>
    private IFocusable? _focusedBelow;

    public required RectNode Container { get; init; }

    public required GestureBlocker GestureBlocker { get; init; }

    public bool LockPortraitWhenShowing { get; init; }

    /// <summary>Raised if the next popup is still loading when it should be shown.</summary>
    public SceneEvent ShowSpinner { get; } = new();

    public SceneEvent HideSpinner { get; } = new();

    /// <summary>Raised when a popup couldn't be created. The next one is shown instead.</summary>
    public SceneEvent OnFailed { get; } = new();

    /// <summary>Raised by the page container before another page is shown, and at the end of the program.</summary>
    public SceneEvent OnPageLeft { get; } = [];

    /// <summary>Raised after a popup has disappeared.</summary>
    public SceneEvent<SceneObject> OnDismissed { get; } = new();

    public static PopupManager? Instance => RegisteredInstance.OrNull();

    /// <summary>Whether there is a current popup, even if it is still loading.</summary>
    public bool IsPopupOpen => _currentItem is not null;

    /// <summary>Whether the current popup is on the screen.</summary>
    public bool IsPopupShown => _currentItem is { IsPlaced: true };

    /// <summary>The popup that can be answered now, or null.</summary>
    public SceneObject? AnswerablePopup =>
        _currentItem is { IsPlaced: true, IsDismissing: false } item ? item.Popup : null;

    /// <summary>Resolves when all popups are closed, also those that are added meanwhile.</summary>
    public static Promise WaitForPendingPopups =>
        RegisteredInstance?._waitForPendingPopups
            ?? throw new InvalidOperationException("The scene has no popup manager.");

    /// <summary>Rejects the promise of a popup that isn't needed any more. Unlike other errors, this isn't
    /// logged.</summary>
    public sealed class CancelException : Exception;

    /// <summary>An entry of the queue. Its popup is null while that is still loading.</summary>
    private sealed class QueueItem(Promise? dismissPromise)
    {
        public SceneObject? Popup { get; set; }

        public Promise? DismissPromise => dismissPromise;

        public bool IsPlaced { get; set; }

        public bool IsDismissing { get; set; }
    }

    /// <summary>Registers the service. Called before the first scene is loaded.</summary>
    public static void Initialize() => ServiceManager.AddRecipe(static async Task<PopupManager> () =>
    {
        await ServiceManager.DependOn<LayoutManager>(typeof(PopupManager));
        return await InternalReadyPromiseForServiceManager;
    });

    /// <param name="popup">The popup to show.</param>
    /// <param name="dismissPromise">Closes the popup when it is resolved.</param>
    /// <param name="isFollowUp">Whether it follows from a choice in the current popup. Then it is shown before all
    /// others.</param>
    public void Enqueue(SceneObject popup, Promise? dismissPromise = null, bool isFollowUp = false) =>
        Enqueue(Promise<SceneObject>.Resolved(popup), dismissPromise, isFollowUp);

    public void Enqueue(Promise<SceneObject> popup, Promise? dismissPromise = null, bool isFollowUp = false)
    {
        if (!_waitForPendingPopups.IsPending)
            _waitForPendingPopups = new();
        QueueItem item = new(dismissPromise);
        _queue.Insert(isFollowUp ? 0 : _queue.Count, item);
        popup.Then(instance => OnPopupBuilt(item, instance)).Catch(error => OnPopupFailed(item, error));
        TryDequeue();
    }

    /// <summary>Enqueues a popup, which is closed when its answer resolves. Returns the answer, or a rejected promise
    /// if the scene has no popup manager.</summary>
    public static Promise<T> ShowAndAwait<T>(SceneObject popup, Promise<T> answer, bool isFollowUp = false)
    {
        if (Instance is not { } popups)
            return Promise<T>.Rejected(new InvalidOperationException("The scene shows no popups."));
        popups.Enqueue(popup, answer.Then(static _ => { }), isFollowUp);
        return answer;
    }

    /// <summary>Resolves a popup's answer with <paramref name="unanswered"/> if the page is left before there is one.
    /// Returns the same promise.</summary>
    public static Promise<T> ResolveOnPageLeft<T>(Promise<T> answer, T unanswered)
    {
        if (Instance is not { } popups)
            return answer;
        popups.OnPageLeft.AddListener(End);
        answer.WhenSettled(() => popups.OnPageLeft.RemoveListener(End));
        return answer;

        void End() => answer.TryResolve(unanswered);
    }

    /// <summary>Closes the current popup without an answer, unless it fills the screen.</summary>
    public void GoBack()
    {
        if (_currentItem?.Popup is not { } popup)
            return;
        var size = popup.Rect.Size * popup.Rect.Scale;
        if (size.X < Container.Width || size.Y < Container.Height)
            Dismiss();
    }

    protected override void OnAwake() => GestureBlocker.OnTap.AddListener(DismissByTap);

    /// <summary>Leaves the page when the program is closed, so that its results can still be saved.</summary>
    protected override void QuitStep()
    {
        base.QuitStep();
        OnPageLeft.Raise();
    }

    /// <summary>Closes the popup after a press outside of it. While it still appears, the press is ignored: it may be
    /// the second one of the double click that has opened the popup.</summary>
    private void DismissByTap()
    {
        if (_currentItem?.Popup?.Get<SimpleAnimator>() is not { IsAnimating: true })
            Dismiss();
    }

    /// <summary>Closes the popup, unless it is still loading.</summary>
    private void Dismiss()
    {
        if (_currentItem is { IsPlaced: true } item)
            DismissPopup(item);
    }

    private void OnPopupBuilt(QueueItem item, SceneObject popup)
    {
        item.Popup = popup;
        if (item != _currentItem)
        {
            // The page stays dark between two popups.
            if (_currentItem is { IsDismissing: true })
                GestureBlocker.StartBlocking();
            return;
        }

        HideSpinner.Raise();
        ShowPopup(item, popup).LogErrors();
    }

    private void OnPopupFailed(QueueItem item, Exception error)
    {
        if (error is not CancelException)
        {
            Log.Error($"PopupManager, error showing popup: {error}");
            OnFailed.Raise();
        }

        if (!_queue.Remove(item) && item == _currentItem)
        {
            _currentItem = null;
            HideSpinner.Raise();
        }

        TryDequeue();
    }

    private void TryDequeue()
    {
        if (_currentItem is null && _queue.Count > 0)
        {
            _currentItem = _queue[0];
            _queue.RemoveAt(0);
            if (_currentItem.Popup is { } popup)
                ShowPopup(_currentItem, popup).LogErrors();
            else
                ShowSpinner.Raise();
        }

        if (_queue.Count == 0 && _currentItem is null)
            OnQueueEmpty();
    }

    private void OnQueueEmpty()
    {
        if (_needToUnlockRotation)
            LayoutManager.Instance?.AllowAutorotationToLandscape();
        _needToUnlockRotation = false;
        if (_focusedBelow is Component { ActiveAndEnabled: true } && Stage.Running.Keys.Focused is null)
            Stage.Running.Keys.Focus(_focusedBelow);
        _focusedBelow = null;
        _waitForPendingPopups.TryResolve();
    }

    private async Task ShowPopup(QueueItem item, SceneObject popup)
    {
        try
        {
            if (LayoutManager.Instance is { } layout)
            {
                if (LockPortraitWhenShowing && layout.IsAutorotationAllowed)
                {
                    _needToUnlockRotation = true;
                    layout.LimitAutorotationToPortrait();
                }

                await layout.WaitForStableLayout();
            }

            if (item != _currentItem)
                return;
            if (item.DismissPromise is { IsResolved: true })
            {
                // The popup isn't needed any more. The blocker is still on from the popup before.
                GestureBlocker.StopBlocking();
                RemoveCurrent(item);
                return;
            }

            GestureBlocker.StartBlocking();
            _focusedBelow ??= Stage.Running.Keys.Focused;
            // Otherwise, the field would still get what is typed.
            (Stage.Running.Keys.Focused as TextField)?.Deactivate();
            popup.SetParent(Container.Object);
            popup.Active = true;
            // Hides the parts of the popup that are for other kinds of screens.
            popup.GetOrAdd<UIComponentVisibilityTemplateRoot>();
            PopupScaler fit = new(Container);
            popup.Add(fit);
            fit.Initialize();
            item.IsPlaced = true;
            popup.Get<SimpleAnimator>()?.Appear();
            item.DismissPromise?.Then(() => DismissPopup(item));
        }
        catch (Exception error)
        {
            GestureBlocker.StopBlocking();
            popup.Destroy();
            OnPopupFailed(item, error);
        }
    }

    private void DismissPopup(QueueItem item)
    {
        if (item.IsDismissing)
            return;
        item.IsDismissing = true;
        // Ignores further clicks while the popup disappears.
        item.Popup?.GetOrAdd<Group>().Interactable = false;
        // Presses stay blocked between two popups.
        if (!_queue.Exists(static i => i.Popup is not null))
            GestureBlocker.StopBlocking();
        // A popup that was destroyed meanwhile would never finish its animation.
        if (item.Popup is { ActiveInTree: true } popup && popup.Get<SimpleAnimator>() is { } animator)
        {
            animator.Disappear(() => RemoveCurrent(item));
            // If the page is left while the popup fades out, its answer still counts.
            popup.GetBelow<Dismissible>()?.Dismiss();
        }
        else
        {
            RemoveCurrent(item);
        }
    }

    private void RemoveCurrent(QueueItem item)
    {
        if (item.Popup is { } popup)
        {
            OnDismissed.Raise(popup);
            popup.Active = false;
            popup.Destroy();
        }

        _currentItem = null;
        TryDequeue();
    }
}
