namespace Orvo.UI;

/// <summary>A place that the learner has opened, with the way there. None is where nobody has gone yet.</summary>
internal sealed class HistoryEntry(string url, HistoryEntry? before)
{
    private bool _hasFailed;
    private HistoryEntry? _replacement;

    /// <summary>The same place may get another spelling.</summary>
    public string Url { get; set; } = url;

    /// <summary>Nobody goes back from a place to the same place.</summary>
    public HistoryEntry? Previous => Resolve(before) is { } behind && behind.Url == Url ? behind.Previous : Resolve(before);

    /// <summary>The place could not be opened: wherever it is part of a way, that goes by another one now.</summary>
    public void ReplaceWith(HistoryEntry? instead)
    {
        _hasFailed = true;
        _replacement = instead;
    }

    /// <summary>What has become of a way since some of its places could not be opened.</summary>
    public static HistoryEntry? Resolve(HistoryEntry? step)
    {
        while (step is { _hasFailed: true })
            step = step._replacement;
        return step;
    }
}
