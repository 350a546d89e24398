using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Holds back popups and messages while the learner is in an activity. They are shown on the next page that is
/// none, one on each page.</summary>
internal sealed class NoticeQueue
{
    /// <summary>The answer of a popup whose page was left before the learner answered.</summary>
    public const string PageLeft = "page left";

    private const string Overview = "practice/";

    private static readonly string[] Activities = ["eartraining/", "karaoke/", "lesson/", Overview, "tune/", "video/"];

    /// <summary>Seconds after which a page has shown its own popups.</summary>
    private const float PopupDelay = 0.5f;

    /// <summary>Messages come unexpectedly, so even short ones stay this long.</summary>
    private const float MinMessageSeconds = 4;

    private readonly Queue<(Func<bool> IsTrue, string Words, string Icon)> _messages = [];
    private Queue<Func<SceneObject>> _popups = [];

    /// <summary>Pending during an activity, and at the start until the first page is known.</summary>
    private Promise _breakBegun = new();

    private Task _showingMessages = Task.CompletedTask;

    /// <summary>Whether the present page has shown its one notice.</summary>
    private bool _hasShownOnPage;

    /// <summary>The last frame in which music played.</summary>
    private long _playedFrame = -2;

    /// <summary>Resolves when the learner is in no activity.</summary>
    public static Promise BreakBegun => Own._breakBegun;

    /// <summary>Whether the learner is playing at this moment, and would lose their place if they looked up.</summary>
    public static bool IsPlaying => Stage.Running.Clock.Frame - Own._playedFrame < 2;

    private static NoticeQueue Own => Stage.GetState<NoticeQueue>();

    /// <summary>Called by pages in each frame in which their music plays.</summary>
    public static void MarkPlaying() => Own._playedFrame = Stage.Running.Clock.Frame;

    /// <summary>Called by the router, for a link opens a page without a trace in the history.</summary>
    public static void PageOpened(string url)
    {
        var isActivity = url != Overview && Array.Exists(Activities, url.StartsWith);
        if (!isActivity)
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

    /// <summary>Claims the one notice that each page may show. False if it is taken, or the learner is in an
    /// activity.</summary>
    public static bool TryBeginNotice()
    {
        if (BreakBegun.IsPending || Own._hasShownOnPage)
            return false;
        Own._hasShownOnPage = true;
        return true;
    }

    /// <summary>Shows a popup on the next page that may show one.</summary>
    public static void Popup(Func<SceneObject> news)
    {
        Own._popups.Enqueue(news);
        Own.ShowNext();
    }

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
        Own._popups = [];
        Own._messages.Clear();
    }

    /// <summary>Shows a popup without waiting for a page that may show one. If the page is left before the learner has
    /// answered, the popup joins the queue.</summary>
    public static void PopupNow(Func<SceneObject> news)
    {
        var turns = Own._popups;
        BreakBegun.Then(() => TirroLogic.Popup(() =>
        {
            var popup = news();
            if (popup.Get<Dismissible>() is { } end)
            {
                PopupManager.EndWithPage(end.Dismissed, PageLeft).Then(answer =>
                {
                    if (answer == PageLeft)
                        turns.Enqueue(news);
                });
            }

            return popup;
        }));
    }

    private void ShowNext()
    {
        if (_popups.Count > 0 && TryBeginNotice())
            PopupNow(_popups.Dequeue());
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
