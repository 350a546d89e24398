using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Holds back popups and messages while the learner is in an activity. They are shown on the next pages
/// without one, a single popup on each.</summary>
internal sealed class NoticeQueue
{
    /// <summary>The answer of a popup whose page was left before the learner answered.</summary>
    public const string PageLeft = "page left";

    /// <summary>The time that a page has to show its own popups first.</summary>
    private const float PopupDelaySeconds = 0.5f;

    /// <summary>Messages come unexpectedly, so even short ones stay this long.</summary>
    private const float MinMessageSeconds = 4;

    private readonly Queue<(Func<bool> IsStillTrue, string Text, string Icon)> _messages = [];
    private readonly SceneEvent _cleared = new();

    /// <summary>Popups that wait for a page of their own. A log-out replaces the queue, so that callbacks which still
    /// hold the old one are ignored.</summary>
    private Queue<Action> _waitingPopups = [];

    /// <summary>Pending during an activity, and at the start until the first page is known.</summary>
    private Promise _breakStarted = new();

    private Task _showingMessages = Task.CompletedTask;

    /// <summary>Whether the current page has shown its popup.</summary>
    private bool _hasShownOnPage;

    /// <summary>The number of the last frame in which the learner played. Its first value is before frame 0, so that
    /// the learner doesn't seem to play at the start.</summary>
    private long _lastPlayingFrame = -2;

    /// <summary>Resolves when the learner is in no activity.</summary>
    public static Promise BreakStarted => Current._breakStarted;

    /// <summary>Whether the learner is playing at this moment, and would lose their place if they looked up.</summary>
    public static bool IsPlaying => Stage.Running.Clock.FrameCount - Current._lastPlayingFrame < 2;

    /// <summary>Raised when the learner has logged out.</summary>
    public static SceneEvent Cleared => Current._cleared;

    private static NoticeQueue Current => Stage.GetState<NoticeQueue>();

    /// <summary>Called by pages in each frame in which the learner plays.</summary>
    public static void MarkPlaying() => Current._lastPlayingFrame = Stage.Running.Clock.FrameCount;

    /// <summary>Starts or ends the learner's break. Called by the router for each opened page, because links open pages
    /// that the history doesn't contain.</summary>
    public static void OnPageOpened(string url)
    {
        if (!ActivityUrl.Parse(url).IsActivity)
        {
            Current._hasShownOnPage = false;
            Current._breakStarted.TryResolve();
            Current.ShowNext();
        }
        else if (!Current._breakStarted.IsPending)
        {
            Current._breakStarted = new();
        }
    }

    /// <summary>Reserves the single popup that each page may show. Returns false if the page has already shown one, or
    /// the learner is in an activity.</summary>
    public static bool TryReservePopup()
    {
        if (BreakStarted.IsPending || Current._hasShownOnPage)
            return false;
        Current._hasShownOnPage = true;
        return true;
    }

    /// <summary>Runs an action as soon as the learner is in no activity. A log-out drops it.</summary>
    public static void RunInBreak(Action action)
    {
        var waitingPopups = Current._waitingPopups;
        BreakStarted.Then(() =>
        {
            if (waitingPopups == Current._waitingPopups)
                action();
        });
    }

    /// <summary>Shows a popup as soon as the learner is in no activity, and again on a later page if they leave this
    /// one without an answer. Resolves with their answer, and never if they log out before.</summary>
    /// <param name="ask">Shows the popup, and returns its result.</param>
    /// <param name="isAnswer">Returns false for the result of a popup whose page was left.</param>
    /// <param name="isInTurn">Whether the popup waits for a page that hasn't shown a popup yet.</param>
    public static Promise<T> Ask<T>(Func<Promise<T>> ask, Func<T, bool> isAnswer, bool isInTurn = false)
    {
        Promise<T> answered = new();
        var waitingPopups = Current._waitingPopups;
        if (isInTurn)
        {
            waitingPopups.Enqueue(Show);
            Current.ShowNext();
        }
        else
        {
            RunInBreak(Show);
        }

        return answered;

        void Show() => ask().Then(result =>
        {
            if (isAnswer(result))
                answered.Resolve(result);
            else
                waitingPopups.Enqueue(Show);
        }).Catch(error => answered.TryReject(error));
    }

    /// <summary>Shows a popup on the next page that has no activity and hasn't shown a popup yet.</summary>
    /// <param name="isTrue">Called right before the popup is shown. If it returns false, the popup is dropped.</param>
    public static void ShowPopup(Func<SceneObject> buildPopup, Func<bool>? isTrue = null) => Ask(
        () => isTrue?.Invoke() == false ? Promise<string>.Resolved("") : Show(buildPopup),
        static answer => answer != PageLeft, isInTurn: true);

    /// <summary>Shows a popup as soon as the learner is in no activity, even if the page has already shown another
    /// one.</summary>
    public static void ShowPopupInBreak(Func<SceneObject> buildPopup) =>
        Ask(() => Show(buildPopup), static answer => answer != PageLeft);

    /// <summary>Shows a toast, after the popups and after earlier toasts, which it would replace.</summary>
    /// <param name="isTrue">Called right before the toast is shown. If it returns false, the toast is dropped.</param>
    public static void ShowMessage(string text, string icon, Func<bool>? isTrue = null)
    {
        Current._messages.Enqueue((isTrue ?? (static () => true), text, icon));
        if (!Current._showingMessages.IsCompleted)
            return;
        Current._showingMessages = Current.ShowMessages();
        Current._showingMessages.LogErrors();
    }

    /// <summary>Drops everything that waits. Called when another learner comes.</summary>
    public static void Clear()
    {
        Current._waitingPopups = [];
        Current._messages.Clear();
        Cleared.Raise();
    }

    private static Promise<string> Show(Func<SceneObject> buildPopup)
    {
        Promise<string> answer = new();
        TirroLogic.Popup(() =>
        {
            var popup = buildPopup();
            if (popup.Get<Dismissible>() is { } end)
                PopupManager.ResolveOnPageLeft(end.Dismissed, PageLeft).Forward(answer);
            return popup;
        });
        return answer;
    }

    private void ShowNext()
    {
        if (_waitingPopups.Count > 0 && TryReservePopup())
            _waitingPopups.Dequeue()();
    }

    private async Task ShowMessages()
    {
        while (_messages.Count > 0)
        {
            await _breakStarted;
            await CoroutineHost.DelayPromise(PopupDelaySeconds);
            await PopupManager.WaitForPendingPopups;
            // Meanwhile, the learner may have started an activity, or another learner may have logged in.
            if (_breakStarted.IsPending || !_messages.TryDequeue(out var message) || !message.IsStillTrue())
                continue;
            var seconds = Math.Max(MinMessageSeconds, ToastManager.SecondsToRead(message.Text));
            ToastManager.Show(
                message.Text, Theme.Icon(message.Icon), position: ToastPosition.Bottom, duration: seconds);
            await CoroutineHost.DelayPromise(seconds);
        }
    }
}
