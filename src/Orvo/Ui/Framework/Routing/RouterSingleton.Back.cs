namespace Orvo.UI;

/// <summary>The way back from wherever one is.</summary>
public sealed partial class RouterSingleton
{
    /// <summary>The present place was opened without a trace in the history.</summary>
    public static bool IsOffTheWay => Own.IsOffTheWay;

    /// <summary>Where <see cref="GoBack"/> leads; none on the first page.</summary>
    public static string? PlaceBehind => Bookmark.ElementAtOrDefault(IsOffTheWay ? 0 : 1);

    /// <summary>Settles when the latest address has been opened, or could not be. A page that leads on at once waits
    /// for it.</summary>
    public static Promise Arrival => Own.Arrival;

    /// <summary>Another place instead of the present one, which stays no place to go back to.</summary>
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
