namespace Tirro.Learning;

/// Nobody is interrupted: what an activity has brought is shown once its page is left, and whoever goes on with the next one
/// sees it after that.
internal sealed class ActivityBreak
{
    private static readonly string[] Activities = ["karaoke/", "lesson/", "practice/", "tune/", "video/"];

    private Promise _begun = Promise.Resolved();

    /// Resolves at once between two activities.
    public static Promise Begun => Own._begun;

    private static ActivityBreak Own => Stage.Of<ActivityBreak>();

    /// A link opens a page without a trace in the history, so the router tells.
    public static void PageOpened(string url)
    {
        var isActivity = Array.Exists(Activities, url.StartsWith);
        if (!isActivity)
            Own._begun.TryResolve();
        else if (!Own._begun.IsPending)
            Own._begun = new();
    }
}
