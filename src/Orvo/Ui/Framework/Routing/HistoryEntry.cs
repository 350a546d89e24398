namespace Orvo.UI;

/// <summary>An address in the history, linked to the one before it. Null is the start of the history.</summary>
internal sealed class HistoryEntry(string url, HistoryEntry? before)
{
    private bool _hasFailed;
    private HistoryEntry? _replacement;

    /// <summary>The address. It can be replaced by another one for the same page.</summary>
    public string Url { get; set; } = url;

    /// <summary>The entry to go back to, which skips entries with the same address.</summary>
    public HistoryEntry? Previous
    {
        get
        {
            var previous = Resolve(before);
            return previous?.Url == Url ? previous.Previous : previous;
        }
    }

    /// <summary>Replaces an entry whose address couldn't be opened, wherever it is part of the history.</summary>
    public void ReplaceWith(HistoryEntry? replacement)
    {
        _hasFailed = true;
        _replacement = replacement;
    }

    /// <summary>Returns the entry that is valid now, after some may have been replaced.</summary>
    public static HistoryEntry? Resolve(HistoryEntry? entry)
    {
        while (entry is { _hasFailed: true })
            entry = entry._replacement;
        return entry;
    }
}
