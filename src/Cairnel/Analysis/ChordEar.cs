namespace Cairnel.Analysis;

/// <summary>Tells how strong each of the 128 MIDI notes sounds, its overtones left out.</summary>
internal sealed class ChordEar
{
    public const int Samples = 8192;

    /// <summary>Semitones from a note to its overtones, and the power they have on a plucked string.</summary>
    private static readonly (int Interval, float Power)[] s_overtones =
        [(12, 0.5f), (19, 0.25f), (24, 0.12f), (28, 0.08f), (31, 0.05f), (34, 0.03f), (36, 0.02f)];

    private readonly Spectrum _spectrum;
    private readonly PeakList _peaks = new();
    private readonly float[] _floor;
    private readonly float[] _notes = new float[128];

    public ChordEar(float rate)
    {
        _spectrum = new Spectrum(Samples, rate, 4000);
        _floor = new float[_spectrum.Power.Length];
        Array.Fill(_floor, 1e-11f);
    }

    /// <summary>The power of each note.</summary>
    public ReadOnlySpan<float> Notes => _notes;

    public void Listen(SignalHistory history)
    {
        _spectrum.Look(history);
        _peaks.Find(_spectrum, _floor);
        Array.Clear(_notes);
        foreach (var peak in _peaks.Peaks)
        {
            var note = (int)MathF.Round(69 + 12 * MathF.Log2(peak.Frequency / 440));
            if (note is >= 0 and < 128)
                _notes[note] += peak.Power;
        }
        for (var note = 0; note < _notes.Length; note++)
        {
            foreach (var (interval, power) in s_overtones)
            {
                if (note + interval < _notes.Length)
                    _notes[note + interval] = Math.Max(0, _notes[note + interval] - power * _notes[note]);
            }
        }
    }
}
