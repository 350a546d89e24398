namespace Orvo.UI;

public sealed partial class RouterSingleton
{
    /// <summary>Whether the current page was opened without a history entry.</summary>
    public static bool IsOutsideHistory => Current.IsOutsideHistory;

    /// <summary>The URL to which <see cref="GoBack"/> leads, or null on the first page.</summary>
    public static string? PreviousUrl => Bookmark.ElementAtOrDefault(IsOutsideHistory ? 0 : 1);

    /// <summary>Resolves when the latest navigation has succeeded or failed. A page that wants to redirect while it
    /// opens waits for this.</summary>
    public static Promise LatestNavigation => Current.Navigation;

    /// <summary>Replaces the current page by another one, so that going back skips it.</summary>
    public static Promise Redirect(string url) => IsOutsideHistory ? PushUrl(url) : ReplaceCurrentUrl(url, true);

    /// <summary>Leaves the current page for another one that it belongs to. If that is the previous page already, goes
    /// back to it, so that the history doesn't have it twice.</summary>
    public static Promise ReturnTo(string url) =>
        PreviousUrl != url ? Redirect(url) : IsOutsideHistory ? Route(url) : PopUrl();

    /// <summary>Opens the previous page. Does nothing on the first one.</summary>
    public static void GoBack()
    {
        if (PreviousUrl is { } previousUrl)
            ReturnTo(previousUrl);
    }
}
