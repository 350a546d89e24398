using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Holds back popups and messages while the learner is in an activity. They are shown on the next pages
/// without one, a single popup on each.</summary>
internal sealed class NoticeQueue
{
    /// <summary>The answer of a popup whose page was left before the learner answered.</summary>
    public const string PageLeft = "page left";

    /// <summary>The seconds that a page has to show its own popups first.</summary>
    private const float PopupDelay = 0.5f;

    /// <summary>Messages come unexpectedly, so even short ones stay this long.</summary>
    private const float MinMessageSeconds = 4;

    private readonly Queue<(Func<bool> IsTrue, string Words, string Icon)> _messages = [];
    private readonly SceneEvent _cleared = new();

    /// <summary>Popups that wait for a page of their own. A log-out replaces the queue, so that callbacks which still
    /// hold the old one are ignored.</summary>
    private Queue<Action> _notices = [];

    /// <summary>Pending during an activity, and at the start until the first page is known.</summary>
    private Promise _breakBegun = new();

    private Task _showingMessages = Task.CompletedTask;

    /// <summary>Whether the current page has shown its popup.</summary>
    private bool _hasShownOnPage;

    /// <summary>The last frame in which music played.</summary>
    private long _playedFrame = -2;

    /// <summary>Resolves when the learner is in no activity.</summary>
    public static Promise BreakBegun => Own._breakBegun;

    /// <summary>Whether the learner is playing at this moment, and would lose their place if they looked up.</summary>
    public static bool IsPlaying => Stage.Running.Clock.Frame - Own._playedFrame < 2;

    /// <summary>Raised when the learner has logged out.</summary>
    public static SceneEvent Cleared => Own._cleared;

    private static NoticeQueue Own => Stage.GetState<NoticeQueue>();

    /// <summary>Called by pages in each frame in which their music plays.</summary>
    public static void MarkPlaying() => Own._playedFrame = Stage.Running.Clock.Frame;

    /// <summary>Starts or ends the learner's break. Called by the router for each opened page, because links open pages
    /// that the history doesn't contain.</summary>
    public static void PageOpened(string url)
    {
        if (!ActivityAddress.Of(url).IsActivity)
        {
            Own._hasShownOnPage = false;
            Own._breakBegun.TryResolve();
            Own.ShowNext();
        }
        else if (!Own._breakBegun.IsPending)
        {
            Own._breakBegun = new();
        }
    }

    /// <summary>Reserves the single popup that each page may show. Returns false if the page has already shown one, or
    /// the learner is in an activity.</summary>
    public static bool TryBeginNotice()
    {
        if (BreakBegun.IsPending || Own._hasShownOnPage)
            return false;
        Own._hasShownOnPage = true;
        return true;
    }

    /// <summary>Runs an action as soon as the learner is in no activity. A log-out drops it.</summary>
    public static void InBreak(Action action)
    {
        var notices = Own._notices;
        BreakBegun.Then(() =>
        {
            if (notices == Own._notices)
                action();
        });
    }

    /// <summary>Shows a popup as soon as the learner is in no activity, and again on a later page if they leave this
    /// one without an answer. Resolves with their answer, and never if they log out before.</summary>
    /// <param name="ask">Shows the popup, and returns its result.</param>
    /// <param name="isAnswer">Returns false for the result of a popup whose page was left.</param>
    /// <param name="isInTurn">Whether the popup waits for a page that hasn't shown another one.</param>
    public static Promise<T> Ask<T>(Func<Promise<T>> ask, Func<T, bool> isAnswer, bool isInTurn = false)
    {
        Promise<T> answered = new();
        var notices = Own._notices;
        if (isInTurn)
        {
            notices.Enqueue(Show);
            Own.ShowNext();
        }
        else
        {
            InBreak(Show);
        }

        return answered;

        void Show() => ask().Then(result =>
        {
            if (isAnswer(result))
                answered.Resolve(result);
            else
                notices.Enqueue(Show);
        }).Catch(error => answered.TryReject(error));
    }

    /// <summary>Shows a popup on the next page without an activity that hasn't shown another one.</summary>
    public static void Popup(Func<SceneObject> news) =>
        Ask(() => Show(news), static answer => answer != PageLeft, isInTurn: true);

    /// <summary>Shows a popup as soon as the learner is in no activity, even if the page has already shown another
    /// one.</summary>
    public static void PopupNow(Func<SceneObject> news) => Ask(() => Show(news), static answer => answer != PageLeft);

    /// <summary>Shows a toast, after the popups and after earlier toasts, which it would replace.</summary>
    /// <param name="isTrue">Called right before the toast is shown. If it returns false, the toast is dropped.</param>
    public static void Message(string words, string icon, Func<bool>? isTrue = null)
    {
        Own._messages.Enqueue((isTrue ?? (static () => true), words, icon));
        if (!Own._showingMessages.IsCompleted)
            return;
        Own._showingMessages = Own.ShowMessages();
        Own._showingMessages.LogErrors();
    }

    /// <summary>Drops everything that waits. Called when another learner comes.</summary>
    public static void Clear()
    {
        Own._notices = [];
        Own._messages.Clear();
        Cleared.Raise();
    }

    private static Promise<string> Show(Func<SceneObject> news)
    {
        Promise<string> answer = new();
        TirroLogic.Popup(() =>
        {
            var popup = news();
            if (popup.Get<Dismissible>() is { } end)
                PopupManager.EndWithPage(end.Dismissed, PageLeft).Forward(answer);
            return popup;
        });
        return answer;
    }

    private void ShowNext()
    {
        if (_notices.Count > 0 && TryBeginNotice())
            _notices.Dequeue()();
    }

    private async Task ShowMessages()
    {
        while (_messages.Count > 0)
        {
            await _breakBegun;
            await CoroutineHost.DelayPromise(PopupDelay);
            await PopupManager.WaitForPendingPopups;
            // The learner may have gone on meanwhile, or be another one.
            if (_breakBegun.IsPending || !_messages.TryDequeue(out var message) || !message.IsTrue())
                continue;
            var seconds = Math.Max(MinMessageSeconds, ToastManager.SecondsToRead(message.Words));
            ToastManager.Show(
                message.Words, Theme.Icon(message.Icon), position: ToastPosition.Bottom, duration: seconds);
            await CoroutineHost.DelayPromise(seconds);
        }
    }
}
