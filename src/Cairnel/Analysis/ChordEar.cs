namespace Cairnel.Analysis;

/// Tells how strong each MIDI note sounds when several strings ring at once. Every string brings its overtones, which
/// fall on notes that nobody plays; what a lower string explains is taken from them.
internal sealed class ChordEar
{
    public const int Samples = 8192;
    public const int Notes = 128;

    /// Semitones from a note to its partials, from the second to the seventh.
    private static readonly int[] s_partials = [12, 19, 24, 28, 31, 34];

    /// A note that a lower string explains wholly may still be played: it keeps this much.
    private const float Kept = 0.3f;

    /// Sound that is no tone speaks for every note alike, by this much of its power.
    private const float NoiseWeight = 0.1f;

    /// Until the first eighth of the look is this loud against the rest, the notes can't be told: the stroke itself is
    /// still in sight, and with it the short sound of strings that are damped.
    private const float Settled = 0.3f;

    /// A string that rings keeps more than this over so many looks. One that a finger touches is gone at once, and is no
    /// note of the chord.
    private const float Ringing = 0.25f;
    private const int Looks = 4;

    /// However clear a chord is, a trace of it is on every note, and faint chance tones drown in it.
    private const float Clearest = 0.995f;

    private readonly Spectrum _spectrum;
    private readonly PeakList _peaks = new();
    private readonly float[] _floor;
    private readonly float[] _heard = new float[Notes + s_partials[^1] + 1];
    private readonly float[] _power = new float[Notes + s_partials[^1] + 1];
    private readonly float[][] _looks = [.. Enumerable.Range(0, Looks).Select(static _ => new float[Notes])];
    private readonly float[] _tilt = new float[Notes], _width = new float[Notes];
    private int _look;

    public ChordEar(float rate)
    {
        _spectrum = new Spectrum(Samples, rate, 4000);
        _floor = new float[_spectrum.Power.Length];
        Array.Fill(_floor, PeakList.Silence);
        // Overtones lie above what they belong to, so the higher a tone, the less it speaks for a string of its own.
        for (var note = 0; note < Notes; note++)
        {
            _tilt[note] = MathF.Pow(10, -1.2f * (note - 60) / 12);
            _width[note] = MathF.Pow(2, note / 12f);
        }
    }

    /// The power of the room behind whatever rings.
    public double Room => _spectrum.Noise;

    /// The power of each note.
    public ReadOnlySpan<float> Power => _power;

    /// <param name="history">What was heard.</param>
    /// <param name="lowest">The lowest note that may be played.</param>
    /// <param name="highest">The highest.</param>
    public void Listen(SignalHistory history, int lowest, int highest)
    {
        _spectrum.Look(history);
        _peaks.Find(_spectrum, _floor);
        Array.Clear(_heard);
        var tones = 0f;
        foreach (var peak in _peaks.Peaks)
        {
            tones += peak.Power;
            var note = (int)MathF.Round(69 + 12 * MathF.Log2(peak.Frequency / 440));
            if (note is >= 0 and < Notes)
                _heard[note] += peak.Power * _tilt[note];
        }
        _heard.CopyTo(_power, 0);
        for (var note = 0; note < Notes; note++)
            TakeOvertones(note);
        LeaveOutDamped();
        Blur(history, lowest, highest, Math.Max(0, (float)_spectrum.Total - tones));
    }

    /// A string's partials change evenly in strength, so each is expected to lie between its neighbours. What exceeds
    /// that belongs to another string.
    private void TakeOvertones(int note)
    {
        if (_power[note] <= 0)
            return;
        var share = _power[note] / _heard[note];
        var before = _heard[note];
        for (var i = 0; i < s_partials.Length - 1; i++)
        {
            int partial = note + s_partials[i], after = note + s_partials[i + 1];
            var expected = Math.Min(4 * _heard[note], MathF.Sqrt(before * _heard[after]));
            _power[partial] = Math.Max(Kept * _heard[partial], _power[partial] - share * expected);
            _power[note] += share * expected;
            before = _heard[partial];
        }
    }

    private void LeaveOutDamped()
    {
        var before = _looks[_look];
        for (var note = 0; note < Notes; note++)
        {
            if (_heard[note] < Ringing * before[note])
                _power[note] = 0;
            before[note] = _heard[note];
        }

        _look = (_look + 1) % Looks;
    }

    /// What can't be told yet, or not at all, is given to all notes as hiss would be: a higher note is more hertz wide.
    private void Blur(SignalHistory history, int lowest, int highest, float noise)
    {
        var samples = history.Latest(Samples);
        float before = Level.Power(samples[..(Samples / 8)]), now = Level.Power(samples[(Samples / 8)..]);
        var clear = Math.Min(Clearest, before / (Settled * now + PeakList.Silence));
        float sum = 0, width = 0;
        for (var note = lowest; note <= highest; note++)
        {
            sum += _power[note];
            width += _width[note];
        }
        var unclear = ((1 - clear) * sum + NoiseWeight * noise) / width;
        for (var note = lowest; note <= highest; note++)
            _power[note] = clear * _power[note] + unclear * _width[note];
    }
}
