namespace Orvo.UI;

/// The way back from wherever one is.
public sealed partial class RouterSingleton
{
    /// The present place was opened without a trace in the history.
    public static bool IsOffTheWay => Own.IsOffTheWay;

    /// Where <see cref="GoBack"/> leads; none on the first page.
    public static string? PlaceBehind => Bookmark.ElementAtOrDefault(IsOffTheWay ? 0 : 1);

    /// Settles when the latest address has been opened, or could not be. A page that leads on at once waits for it.
    public static Promise Arrival => Own.Arrival;

    /// Another place instead of the present one, which stays no place to go back to.
    public static Promise GoOn(string url) => IsOffTheWay ? PushUrl(url) : ReplaceCurrentUrl(url, true);

    public static void GoBack()
    {
        if (PlaceBehind is not { } behind)
            return;
        if (IsOffTheWay)
            Route(behind);
        else
            PopUrl();
    }
}
