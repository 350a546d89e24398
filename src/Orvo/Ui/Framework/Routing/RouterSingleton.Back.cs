namespace Orvo.UI;

/// <summary>The way back from wherever one is.</summary>
public sealed partial class RouterSingleton
{
    /// <summary>The present place was opened without a trace in the history.</summary>
    public static bool IsOutsideHistory => Own.IsOutsideHistory;

    /// <summary>Where <see cref="GoBack"/> leads; none on the first page.</summary>
    public static string? PreviousUrl => Bookmark.ElementAtOrDefault(IsOutsideHistory ? 0 : 1);

    /// <summary>Settles when the latest address has been opened, or could not be. A page that leads on at once waits
    /// for it.</summary>
    public static Promise Navigation => Own.Navigation;

    /// <summary>Another place instead of the present one, which stays no place to go back to.</summary>
    public static Promise Redirect(string url) => IsOutsideHistory ? PushUrl(url) : ReplaceCurrentUrl(url, true);

    public static void GoBack()
    {
        if (PreviousUrl is not { } behind)
            return;
        if (IsOutsideHistory)
            Route(behind);
        else
            PopUrl();
    }
}
