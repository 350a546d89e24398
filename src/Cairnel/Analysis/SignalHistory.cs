namespace Cairnel.Analysis;

/// The last samples heard, in one piece. The rumble, the hum and the offset that microphones add are taken away, and
/// the treble is damped: it tells little about notes and is where noise is loudest.
internal sealed class SignalHistory(int length, float rate, OwnMusic own)
{
    private readonly float[] _samples = new float[length];
    private readonly Filter _rumble = Filter.HighPass(60, rate);
    private readonly Filter _treble = Filter.LowPass(1500, rate);

    private readonly MainsHum _fiftyHertz = new(50, rate), _sixtyHertz = new(60, rate);

    /// The same, with fewer samples.
    public ThinHistory Thin { get; } = new(length);

    public void Add(ReadOnlySpan<float> hop)
    {
        _samples.AsSpan(hop.Length).CopyTo(_samples);
        var latest = _samples.AsSpan(_samples.Length - hop.Length);
        for (var i = 0; i < hop.Length; i++)
        {
            // One sample that is no number would otherwise stay in the filters for good.
            var sample = float.IsFinite(hop[i]) ? hop[i] : 0;
            latest[i] = _treble.Next(_rumble.Next(sample));
        }

        own.TakeFrom(latest);
        // No mains are both, but some overtones of one are also those of the other.
        var isFifty = _fiftyHertz.Power > _sixtyHertz.Power;
        (isFifty ? _sixtyHertz : _fiftyHertz).Hear(latest, takes: false);
        (isFifty ? _fiftyHertz : _sixtyHertz).Hear(latest, takes: true);
        Thin.Follow(_samples, hop.Length);
    }

    public ReadOnlySpan<float> Latest(int count) => _samples.AsSpan(_samples.Length - count);
}
