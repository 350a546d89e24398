namespace Orvo.UI;

/// The way back from wherever one is.
public sealed partial class RouterSingleton
{
    private static string? _currentPlace;

    /// Where <see cref="GoBack"/> leads; none on the first page.
    public static string? PlaceBehind => Bookmark.ElementAtOrDefault(IsOffTheWay ? 0 : 1);

    /// The present place was opened without a trace in the history.
    private static bool IsOffTheWay => _currentPlace != CurrentUrl;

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
