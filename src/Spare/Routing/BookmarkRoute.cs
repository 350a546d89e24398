namespace Tirro.Shell;

/// <summary>Returns to the address before a flow of several pages.</summary>
public sealed class BookmarkRoute : Behaviour
{
    /// <summary>The shortest history since then.</summary>
    private IReadOnlyList<string>? _historyBookmark;

    public void SetBookmark()
    {
        var history = RouterSingleton.Bookmark;
        // Setting the current history again also opens its address.
        if (history.Count > 0 && (_historyBookmark is null || history.Count < _historyBookmark.Count))
            RouterSingleton.Bookmark = _historyBookmark = history;
        Log.Message("Pushing bookmark " + string.Join(", ", _historyBookmark ?? []));
    }

    public void Close()
    {
        if (_historyBookmark is not { } history)
            return;
        _historyBookmark = null;
        RouterSingleton.Bookmark = history;
    }
}
