namespace Orvo.UI;

/// A place that the learner has opened, with the way there. None is where nobody has gone yet.
internal sealed class Step(string url, Step? before)
{
    private bool _wasNone;
    private Step? _instead;

    /// The same place may get another spelling.
    public string Url { get; set; } = url;

    /// Nobody goes back from a place to the same place.
    public Step? Before => Standing(before) is { } behind && behind.Url == Url ? behind.Before : Standing(before);

    /// The place could not be opened: wherever it is part of a way, that goes by another one now.
    public void GiveWayTo(Step? instead) => (_wasNone, _instead) = (true, instead);

    /// What has become of a way since some of its places could not be opened.
    public static Step? Standing(Step? step)
    {
        while (step is { _wasNone: true })
            step = step._instead;
        return step;
    }
}
