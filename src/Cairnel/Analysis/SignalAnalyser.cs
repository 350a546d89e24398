namespace Cairnel.Analysis;

/// <summary>Analyses the samples for a single string, a chord, and the onset of strums. It works in hops, which are
/// blocks of equal length.</summary>
/// <param name="rate">The sample rate in hertz.</param>
/// <param name="hop">The number of samples in a hop.</param>
/// <param name="reference">What the application plays, so that it can be removed.</param>
internal sealed class SignalAnalyser(float rate, int hop, EchoReference reference)
{
    /// <summary>The number of samples for measuring the level, long enough for the lowest string.</summary>
    private const int LevelSamples = 1024;

    private readonly SignalHistory _history =
        new(Math.Max(ChordDetector.WindowSamples, PartialPhasors.Samples), rate, hop, reference);

    public StringPitchTracker String { get; } = new(rate, hop);

    public ChordDetector Chord { get; } = new(rate, hop);

    public OnsetGate Gate { get; } = new(hop / rate);

    /// <summary>Analyses the next hop.</summary>
    /// <param name="samples">The samples of the hop.</param>
    /// <param name="lowest">The lowest MIDI note that may be played.</param>
    /// <param name="highest">The highest MIDI note that may be played.</param>
    public void Process(ReadOnlySpan<float> samples, int lowest, int highest)
    {
        _history.Add(samples);
        String.Process(_history);
        // The rest of a song that was removed comes and goes, and isn't steady.
        var isSteady = Gate.SecondsSinceStrum * rate >= ChordDetector.WindowSamples && !_history.IsEchoCancelled;
        Chord.Process(_history, lowest, highest, Gate.MayRing, isSteady);
        if (_history.HasFoundDropout)
            Gate.ForgetOnset();
        Gate.Process(
            Level.Power(_history.Latest(LevelSamples)), Chord.NoisePower, _history.IsEchoCancelled,
            _history.MayHearSongAlone, _history.RemainingSongPower);
    }
}
