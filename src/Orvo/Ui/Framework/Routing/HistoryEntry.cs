namespace Orvo.UI;

/// <summary>An entry of the history, linked to the one before it, which is null for the first.</summary>
internal sealed class HistoryEntry(string url, HistoryEntry? before)
{
    private bool _hasFailed;
    private HistoryEntry? _replacement;

    /// <summary>The URL of the page, which the page itself can replace.</summary>
    public string Url { get; set; } = url;

    /// <summary>The entry to go back to. Entries with the same URL are skipped.</summary>
    public HistoryEntry? Previous
    {
        get
        {
            var previous = Resolve(before);
            return previous?.Url == Url ? previous.Previous : previous;
        }
    }

    /// <summary>Replaces this entry, whose URL couldn't be opened, also where later entries are linked to it.</summary>
    public void ReplaceWith(HistoryEntry? replacement)
    {
        _hasFailed = true;
        _replacement = replacement;
    }

    /// <summary>Returns the entry itself, or the one that has replaced it.</summary>
    public static HistoryEntry? Resolve(HistoryEntry? entry)
    {
        while (entry is { _hasFailed: true })
            entry = entry._replacement;
        return entry;
    }
}
