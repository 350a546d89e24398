using Tirro.Shell;

namespace Tirro.Learning;

/// <summary>Nobody is interrupted: what an activity has brought is shown once its page is left, and whoever goes on
/// with the next one sees it after that.</summary>
internal sealed class ActivityBreak
{
    private const string Overview = "practice/";

    private static readonly string[] Activities = ["eartraining/", "karaoke/", "lesson/", Overview, "tune/", "video/"];

    private readonly Queue<Func<SceneObject>> _news = [];
    private Promise _begun = Promise.Resolved();

    /// <summary>On the present page.</summary>
    private bool _hasTold;

    /// <summary>The last in which somebody played.</summary>
    private long _playedFrame = -2;

    /// <summary>Resolves at once between two activities.</summary>
    public static Promise Begun => Own._begun;

    /// <summary>Somebody plays at this moment, and would lose their place if they looked up.</summary>
    public static bool IsQuiet => Stage.Running.Clock.Frame - Own._playedFrame < 2;

    private static ActivityBreak Own => Stage.Of<ActivityBreak>();

    /// <summary>Pages say so in each frame in which their music plays.</summary>
    public static void StayQuiet() => Own._playedFrame = Stage.Running.Clock.Frame;

    /// <summary>A link opens a page without a trace in the history, so the router tells.</summary>
    public static void PageOpened(string url)
    {
        var isActivity = url != Overview && Array.Exists(Activities, url.StartsWith);
        if (!isActivity)
        {
            Own._hasTold = false;
            Own._begun.TryResolve();
            Own.ShowNext();
        }
        else if (!Own._begun.IsPending)
        {
            Own._begun = new();
        }
    }

    /// <summary>Whether something may be told now. One thing on each page: whoever has read it wants to go on, and
    /// hears the others on the way.</summary>
    public static bool TakeTurn() => !Begun.IsPending && !Own._hasTold && (Own._hasTold = true);

    /// <summary>In its turn.</summary>
    public static void Popup(Func<SceneObject> news)
    {
        Own._news.Enqueue(news);
        Own.ShowNext();
    }

    /// <summary>The next learner has earned nothing of what still waits.</summary>
    public static void Forget() => Own._news.Clear();

    private void ShowNext()
    {
        if (_news.Count > 0 && TakeTurn())
            TirroLogic.Popup(_news.Dequeue());
    }
}
