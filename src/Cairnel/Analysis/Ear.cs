namespace Cairnel.Analysis;

/// <summary>Hears samples hop by hop, and out of them one string, a chord, and whether it was struck.</summary>
internal sealed class Ear(float rate, int hop, EchoReference own)
{
    /// <summary>The samples in which the lowest string swings often enough to tell how loud it is.</summary>
    private const int Moment = 1024;

    private readonly SignalHistory _history =
        new(Math.Max(ChordDetector.Samples, PartialTurns.Samples), rate, hop, own);

    public StringPitchTracker String { get; } = new(rate, hop);

    public ChordDetector Chord { get; } = new(rate, hop);

    public OnsetGate Strum { get; } = new(hop / rate);

    /// <param name="samples">The next hop.</param>
    /// <param name="lowest">The lowest MIDI note that may be played.</param>
    /// <param name="highest">The highest.</param>
    public void Listen(ReadOnlySpan<float> samples, int lowest, int highest)
    {
        _history.Add(samples);
        String.Listen(_history);
        // What is left of a song that was taken away comes and goes, as if strings did.
        var isSteady = Strum.SinceStroke * rate >= ChordDetector.Samples && !_history.LacksOwnMusic;
        Chord.Listen(_history, lowest, highest, Strum.MayRing, isSteady);
        Strum.Listen(Level.Power(_history.Latest(Moment)), Chord.Room, _history.LacksOwnMusic);
    }
}
