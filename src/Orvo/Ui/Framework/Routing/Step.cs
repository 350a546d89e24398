namespace Orvo.UI;

/// <summary>A place that the learner has opened, with the way there. None is where nobody has gone yet.</summary>
internal sealed class Step(string url, Step? before)
{
    private bool _wasNone;
    private Step? _instead;

    /// <summary>The same place may get another spelling.</summary>
    public string Url { get; set; } = url;

    /// <summary>Nobody goes back from a place to the same place.</summary>
    public Step? Before => Standing(before) is { } behind && behind.Url == Url ? behind.Before : Standing(before);

    /// <summary>The place could not be opened: wherever it is part of a way, that goes by another one now.</summary>
    public void GiveWayTo(Step? instead) => (_wasNone, _instead) = (true, instead);

    /// <summary>What has become of a way since some of its places could not be opened.</summary>
    public static Step? Standing(Step? step)
    {
        while (step is { _wasNone: true })
            step = step._instead;
        return step;
    }
}
