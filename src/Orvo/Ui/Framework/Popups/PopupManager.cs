using Modules.Init;

namespace Orvo.UI;

using Promise = Orvo.Core.Promise;

/// <summary>Shows popups one at a time, in the order in which they were handed in.</summary>
public sealed class PopupManager : SingletonServiceBehaviour<PopupManager>
{
    private readonly List<QueueItem> _queue = [];
    private QueueItem? _currentItem;
    private Promise _waitForPendingPopups = Promise.Resolved();
    private bool _needToUnlockRotation;

    /// <summary>Gets the keys back after the last popup.</summary>
    private IFocusable? _focusedBelow;

    public required RectNode Container { get; init; }

    public required GestureBlocker GestureBlocker { get; init; }

    public bool LockPortraitWhenShowing { get; init; }

    /// <summary>A popup whose turn it is has not been made yet.</summary>
    public SceneEvent ShowSpinner { get; } = new();

    public SceneEvent HideSpinner { get; } = new();

    /// <summary>A popup could not be made. The next one takes its turn.</summary>
    public SceneEvent OnFailed { get; } = new();

    /// <summary>Raised by whoever shows pages, before the next one is there, and at the end of the program.</summary>
    public SceneEvent OnPageLeft { get; } = [];

    /// <summary>At the very end of each popup.</summary>
    public SceneEvent<SceneObject> OnDismissed { get; } = new();

    public static PopupManager? Instance => RegisteredInstance.OrNull();

    /// <summary>Also while it is still being made.</summary>
    public bool IsPopupOpen => _currentItem is not null;

    public bool IsPopupShown => _currentItem is { IsPlaced: true };

    /// <summary>The popup that can be answered now.</summary>
    public SceneObject? Shown => _currentItem is { IsPlaced: true, IsDismissing: false } item ? item.Popup : null;

    /// <summary>Resolves when no popup is shown or waits, those included that are handed in meanwhile.</summary>
    public static Promise WaitForPendingPopups =>
        RegisteredInstance?._waitForPendingPopups
            ?? throw new InvalidOperationException("The scene has no popup manager.");

    /// <summary>Rejects a popup without a word in the log.</summary>
    public sealed class CancelException : Exception;

    private sealed class QueueItem(Promise? dismissPromise)
    {
        public SceneObject? Popup { get; set; }

        public Promise? DismissPromise => dismissPromise;

        public bool IsPlaced { get; set; }

        public bool IsDismissing { get; set; }
    }

    /// <summary>Before the first scene.</summary>
    public static void Initialize() => ServiceManager.AddRecipe(static async Task<PopupManager> () =>
    {
        await ServiceManager.DependOn<LayoutManager>(typeof(PopupManager));
        return await InternalReadyPromiseForServiceManager;
    });

    /// <param name="popup">What is shown.</param>
    /// <param name="dismissPromise">Ends it.</param>
    /// <param name="isAnswer">The learner has asked for it in the popup that is shown, so it comes before those that
    /// wait.</param>
    public void Enqueue(SceneObject popup, Promise? dismissPromise = null, bool isAnswer = false) =>
        Enqueue(Promise<SceneObject>.Resolved(popup), dismissPromise, isAnswer);

    public void Enqueue(Promise<SceneObject> popup, Promise? dismissPromise = null, bool isAnswer = false)
    {
        if (!_waitForPendingPopups.IsPending)
            _waitForPendingPopups = new();
        QueueItem item = new(dismissPromise);
        _queue.Insert(isAnswer ? 0 : _queue.Count, item);
        popup.Then(made => OnPopupBuilt(item, made)).Catch(error => Fail(item, error));
        TryDequeue();
    }

    /// <summary>Shows a popup in its turn until it has been answered. Without a manager in the scene the answer
    /// fails.</summary>
    public static Promise<T> ShowAndAwait<T>(SceneObject popup, Promise<T> answer, bool isAnswer = false)
    {
        if (Instance is not { } popups)
            return Promise<T>.Rejected(new InvalidOperationException("The scene shows no popups."));
        popups.Enqueue(popup, answer.Then(static _ => { }), isAnswer);
        return answer;
    }

    /// <summary>What a page has asked ends with the page, also while it waits for its turn. Then this stands for the
    /// answer.</summary>
    public static Promise<T> EndWithPage<T>(Promise<T> answer, T unanswered)
    {
        if (Instance is not { } popups)
            return answer;
        popups.OnPageLeft.AddListener(End);
        answer.WhenSettled(() => popups.OnPageLeft.RemoveListener(End));
        return answer;

        void End() => answer.TryResolve(unanswered);
    }

    /// <summary>As a tap beside the popup. One that leaves no room for a tap wants an answer.</summary>
    public void GoBack()
    {
        if (_currentItem?.Popup is not { } popup)
            return;
        var shown = popup.Rect.Size * popup.Rect.Scale;
        if (shown.X < Container.Width || shown.Y < Container.Height)
            Dismiss();
    }

    protected override void OnAwake() => GestureBlocker.OnTap.AddListener(DismissByTap);

    /// <summary>Whoever closes the program leaves its page, too, and what was done there has to be told while it can be
    /// saved.</summary>
    protected override void QuitStep()
    {
        base.QuitStep();
        OnPageLeft.Raise();
    }

    /// <summary>Whoever taps twice where a popup comes up at once means what lay there before.</summary>
    private void DismissByTap()
    {
        if (_currentItem?.Popup?.Get<SimpleAnimator>() is not { IsAnimating: true })
            Dismiss();
    }

    /// <summary>Not before it is there.</summary>
    private void Dismiss()
    {
        if (_currentItem is { IsPlaced: true } item)
            DismissPopup(item);
    }

    private void OnPopupBuilt(QueueItem item, SceneObject popup)
    {
        item.Popup = popup;
        if (item != _currentItem)
            return;
        HideSpinner.Raise();
        ShowPopup(item, popup).LogErrors();
    }

    private void Fail(QueueItem item, Exception error)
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
            Rest();
    }

    private void Rest()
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
                // Nobody needs it any more. The popup before it has left the way closed.
                GestureBlocker.StopBlocking();
                End(item);
                return;
            }

            GestureBlocker.StartBlocking();
            _focusedBelow ??= Stage.Running.Keys.Focused;
            popup.SetParent(Container.Object);
            popup.Active = true;
            popup.Require<UIComponentVisibilityTemplateRoot>();
            PopupFit fit = new(Container);
            popup.Add(fit);
            fit.Begin();
            item.IsPlaced = true;
            popup.Get<SimpleAnimator>()?.Appear();
            item.DismissPromise?.Then(() => DismissPopup(item));
        }
        catch (Exception error)
        {
            GestureBlocker.StopBlocking();
            popup.Destroy();
            Fail(item, error);
        }
    }

    private void DismissPopup(QueueItem item)
    {
        if (item.IsDismissing)
            return;
        item.IsDismissing = true;
        // Whoever clicks once more on its way out has answered already.
        item.Popup?.Require<Group>().Interactable = false;
        // Between two popups no tap falls through.
        if (!_queue.Exists(static i => i.Popup is not null))
            GestureBlocker.StopBlocking();
        // One that somebody has destroyed would never come to the end of its way out.
        if (item.Popup is { ActiveInTree: true } popup && popup.Get<SimpleAnimator>() is { } animator)
        {
            animator.Disappear(() => End(item));
            // Whoever leaves the page while the popup fades has answered it.
            popup.GetBelow<Dismissible>()?.Dismiss();
        }
        else
        {
            End(item);
        }
    }

    private void End(QueueItem item)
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
