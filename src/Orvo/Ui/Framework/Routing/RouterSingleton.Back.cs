namespace Orvo.UI;

/// The way back from wherever one is.
public sealed partial class RouterSingleton
{
    /// The present place was opened without a trace in the history.
    private static bool _isOffTheWay;

    /// Where <see cref="GoBack"/> leads; none on the first page.
    public static string? PlaceBehind => Bookmark.ElementAtOrDefault(_isOffTheWay ? 0 : 1);

    public static void GoBack()
    {
        if (PlaceBehind is not { } behind)
            return;
        if (_isOffTheWay)
            Route(behind);
        else
            PopUrl();
    }
}
