namespace Cairnel.Analysis;

/// <summary>Hears samples hop by hop, and out of them one string, a chord, and whether it was struck.</summary>
internal sealed class SignalAnalyser(float rate, int hop, EchoReference own)
{
    /// <summary>The samples in which the lowest string swings often enough to tell how loud it is.</summary>
    private const int LevelSamples = 1024;

    private readonly SignalHistory _history =
        new(Math.Max(ChordDetector.WindowSamples, PartialPhasors.Samples), rate, hop, own);

    public StringPitchTracker String { get; } = new(rate, hop);

    public ChordDetector Chord { get; } = new(rate, hop);

    public OnsetGate Gate { get; } = new(hop / rate);

    /// <param name="samples">The next hop.</param>
    /// <param name="lowest">The lowest MIDI note that may be played.</param>
    /// <param name="highest">The highest.</param>
    public void Process(ReadOnlySpan<float> samples, int lowest, int highest)
    {
        _history.Add(samples);
        String.Process(_history);
        // What is left of a song that was taken away comes and goes, as if strings did.
        var isSteady = Gate.SecondsSinceStroke * rate >= ChordDetector.WindowSamples && !_history.IsEchoCancelled;
        Chord.Process(_history, lowest, highest, Gate.MayRing, isSteady);
        Gate.Process(
            Level.Power(_history.Latest(LevelSamples)), Chord.NoisePower, _history.IsEchoCancelled,
            _history.MayHearSongAlone);
    }
}
