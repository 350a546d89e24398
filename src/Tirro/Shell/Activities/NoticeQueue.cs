using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Nobody is interrupted: what an activity has brought is shown once its page is left, and whoever goes on
/// with the next one sees it after that.</summary>
internal sealed class NoticeQueue
{
    /// <summary>Stands for the answer that a popup has not got.</summary>
    public const string PageLeft = "page left";

    private const string Overview = "practice/";

    private static readonly string[] Activities = ["eartraining/", "karaoke/", "lesson/", Overview, "tune/", "video/"];

    /// <summary>By then a page has brought the popups that it brings.</summary>
    private const float PopupDelay = 0.5f;

    /// <summary>Nobody expects a message.</summary>
    private const float MinMessageSeconds = 4;

    private readonly Queue<(Func<bool> IsTrue, string Words, string Icon)> _messages = [];
    private Queue<Func<SceneObject>> _popups = [];

    /// <summary>At the start nobody knows where it leads until that page is there.</summary>
    private Promise _breakBegun = new();

    private Task _showingMessages = Task.CompletedTask;

    /// <summary>On the present page.</summary>
    private bool _hasShownOnPage;

    /// <summary>The last in which somebody played.</summary>
    private long _playedFrame = -2;

    /// <summary>Resolves at once between two activities.</summary>
    public static Promise BreakBegun => Own._breakBegun;

    /// <summary>Somebody plays at this moment, and would lose their place if they looked up.</summary>
    public static bool IsPlaying => Stage.Running.Clock.Frame - Own._playedFrame < 2;

    private static NoticeQueue Own => Stage.GetState<NoticeQueue>();

    /// <summary>Pages say so in each frame in which their music plays.</summary>
    public static void MarkPlaying() => Own._playedFrame = Stage.Running.Clock.Frame;

    /// <summary>A link opens a page without a trace in the history, so the router tells.</summary>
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

    /// <summary>Whether something may be told now. One thing on each page: whoever has read it wants to go on, and
    /// hears the others on the way.</summary>
    public static bool TryBeginNotice() => !BreakBegun.IsPending && !Own._hasShownOnPage && (Own._hasShownOnPage = true);

    /// <summary>In its turn.</summary>
    public static void Popup(Func<SceneObject> news)
    {
        Own._popups.Enqueue(news);
        Own.ShowNext();
    }

    /// <summary>A few words in passing, after the popups, and one after the other: a toast takes the place of the
    /// last.</summary>
    /// <param name="isTrue">Asked when its turn has come.</param>
    public static void Message(string words, string icon, Func<bool>? isTrue = null)
    {
        Own._messages.Enqueue((isTrue ?? (static () => true), words, icon));
        if (Own._showingMessages.IsCompleted)
            (Own._showingMessages = Own.ShowMessages()).LogErrors();
    }

    /// <summary>The next learner has earned nothing of what still waits.</summary>
    public static void Clear()
    {
        Own._popups = [];
        Own._messages.Clear();
    }

    /// <summary>Without waiting for its turn. If a link leads to another page before anybody has answered, it goes,
    /// and has its turn after that.</summary>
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
