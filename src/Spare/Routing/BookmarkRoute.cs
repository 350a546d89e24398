namespace Spare;

/// <summary>Returns to the URL before a flow of several pages.</summary>
public sealed class BookmarkRoute : Behaviour
{
    /// <summary>The router's history to return to, or null if none was stored.</summary>
    private IReadOnlyList<string>? _historyBookmark;

    /// <summary>Stores the current history, unless a shorter one is stored already.</summary>
    public void SetBookmark()
    {
        var history = RouterSingleton.Bookmark;
        // Assigning the router's own history doesn't change it, but opens its latest URL again.
        if (history.Count > 0 && (_historyBookmark is null || history.Count < _historyBookmark.Count))
            RouterSingleton.Bookmark = _historyBookmark = history;
        Log.Message("Pushing bookmark " + string.Join(", ", _historyBookmark ?? []));
    }

    /// <summary>Returns to the stored history.</summary>
    public void Close()
    {
        if (_historyBookmark is not { } history)
            return;
        _historyBookmark = null;
        RouterSingleton.Bookmark = history;
    }
}
