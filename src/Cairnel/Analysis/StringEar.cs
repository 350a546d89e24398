namespace Cairnel.Analysis;

/// <summary>Follows the one string that sounds: finds it, measures it, and lets it go when it has faded.</summary>
internal sealed class StringEar
{
    private const int SpectrumLength = 2048;

    private readonly Spectrum _spectrum;
    private readonly RoomNoise _room;
    private readonly PeakList _peaks = new();
    private readonly NoteSearch _search = new();
    private readonly PartialMeter _meter;
    private readonly float[] _floor;
    private Reading _string;
    private double _candidate;
    private int _seen, _strange, _weak;

    public StringEar(float rate, int hop)
    {
        _spectrum = new Spectrum(SpectrumLength, rate, 5000);
        _room = new RoomNoise(_spectrum.Power.Length, hop / rate);
        _floor = new float[_spectrum.Power.Length];
        _meter = new PartialMeter(rate);
    }

    public bool Sounds { get; private set; }
    public Reading String => _string;

    public void Listen(SignalHistory history)
    {
        _spectrum.Look(history);
        var room = _room.Power;
        for (var i = 0; i < _floor.Length; i++)
            _floor[i] = 8 * room[i] + 1e-11f;
        _peaks.Find(_spectrum, _floor);
        var (frequency, fit) = _search.Find(_peaks.Peaks);
        if (Sounds)
            Follow(history, frequency, fit);
        else
            Seek(history, frequency, fit);
        if (Sounds)
            _room.Forget();
        else
            _room.Hear(_spectrum.Power);
    }

    private void Seek(SignalHistory history, double frequency, double fit)
    {
        if (fit < 0.6)
        {
            _seen = 0;
            return;
        }
        _seen = Math.Abs(Math.Log2(frequency / _candidate)) < 0.04 ? _seen + 1 : 1;
        _candidate = frequency;
        if (_seen < 2)
            return;
        var reading = _meter.Measure(history, new Reading { Frequency = frequency, Stiffness = 4e-5 });
        if (reading.Share < 0.5 || reading.Drift > 12)
            return;
        _string = reading;
        Sounds = true;
        _strange = _weak = 0;
    }

    private void Follow(SignalHistory history, double frequency, double fit)
    {
        var reading = _meter.Measure(history, _string);
        var away = Math.Abs(Math.Log2(frequency / reading.Frequency));
        _strange = fit > 0.6 && away > 0.04 ? _strange + 1 : 0;
        _weak = reading.Share < 0.25 || reading.Drift > 30 ? _weak + 1 : 0;
        if (_strange >= 4 || _weak >= 4)
        {
            Sounds = false;
            _seen = 0;
            return;
        }
        _string = reading;
    }
}
