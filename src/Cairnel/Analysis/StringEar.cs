namespace Cairnel.Analysis;

/// <summary>Follows the one string that sounds: finds it, measures it, and lets it go when it has faded.</summary>
internal sealed class StringEar
{
    private const int SpectrumLength = 2048;

    private readonly Spectrum _spectrum;
    private readonly RoomNoise _room;
    private readonly PeakList _peaks = new();
    private readonly PartialMeter _meter;
    private readonly float[] _floor;
    private Reading _string;
    private double _candidate, _evidence;
    private int _sinceString = 1000, _seen, _strange, _weak, _caution;

    public StringEar(float rate, int hop)
    {
        _spectrum = new Spectrum(SpectrumLength, rate, 5000);
        _room = new RoomNoise(_spectrum, hop / rate);
        _floor = new float[_spectrum.Power.Length];
        _meter = new PartialMeter(rate, _room);
    }

    public bool Sounds { get; private set; }
    public Reading String => _string;
    public double Power { get; private set; }
    public double Total { get; private set; }
    public static Action<string>? Trace;

    public void Listen(SignalHistory history)
    {
        _spectrum.Look(history);
        var room = _room.Power;
        double all = 0, still = 0;
        for (var i = 0; i < _floor.Length; i++)
        {
            _floor[i] = 8 * room[i] + 1e-11f;
            all += _spectrum.Power[i];
            still += room[i];
        }
        _peaks.Find(_spectrum, _floor);
        var (frequency, fit) = NoteSearch.Find(_peaks.Peaks);
        Trace?.Invoke($"peaks {_peaks.Peaks.Length} f {frequency:F2} fit {fit:F2} note {Math.Log2(frequency / 440) * 12 + 69:F2} power {all:E1} room {still:E1}");
        if (_caution > 0)
            _caution--;
        if (Sounds)
            Follow(history, frequency, fit);
        else
            Seek(history, frequency, fit);
        _sinceString++;
        if (Sounds)
        {
            _sinceString = 0;
            _room.Forget();
            Power = _string.Power;
            Total = Math.Max(Power, _string.Total - still / 1.5);
        }
        else
        {
            _room.Hear(_spectrum.Power, _seen >= 3 ? 3 : 0.4f);
            Power = 0;
            Total = Math.Max(0, all - 1.3 * still) / 1.5;
        }
    }

    /// <summary>How much one reading speaks for a string, from -1.5 to 0.5. Voices wander, hum stays as loud as it is.</summary>
    private static double Evidence(in Reading reading)
    {
        var evidence = Math.Clamp(1 - reading.Drift / 6, -1, 0.5);
        if (reading.Length < reading.Age || reading.Growth is > 1.5 or < 0.15)
            evidence -= 0.5;
        if (reading.Length >= 0.14 && reading.Growth is > 0.97 and < 1.03)
            evidence = -0.5;
        return reading.Share < 0.4 ? -1 : evidence;
    }

    /// <summary>What is left of a fading string can look like a higher or a lower one. A new one begins with a pluck.</summary>
    private static bool IsSame(double frequency, in Reading reading)
    {
        var ratio = Math.Max(frequency / reading.Frequency, reading.Frequency / frequency);
        if (reading.Age > 0.17)
            ratio /= Math.Round(ratio);
        return Math.Abs(Math.Log2(ratio)) < 0.04;
    }

    private void Seek(SignalHistory history, double frequency, double fit)
    {
        if (fit < 0.6)
        {
            _seen = 0;
            _evidence = 0;
            return;
        }
        _seen = Math.Abs(Math.Log2(frequency / _candidate)) < 0.04 ? _seen + 1 : 1;
        _candidate = frequency;
        if (_seen < 2)
            return;
        var reading = _meter.Measure(history, new Reading { Frequency = frequency, Stiffness = 4e-5 });
        if (_sinceString < 100 && IsSame(frequency, _string with { Age = reading.Age }))
            reading = _meter.Measure(history, _string);
        _evidence = Math.Max(-1, _evidence + Evidence(reading));
        Trace?.Invoke($"  seek {reading.Note:F3} share {reading.Share:F2} drift {reading.Drift:F1} len {reading.Length*1000:F0} age {reading.Age*1000:F0} unc {reading.Uncertainty:F1} growth {reading.Growth:F2} ev {_evidence:F2}");
        if (_evidence < (_caution > 0 ? 2.5 : 0.3))
            return;
        _string = reading;
        Sounds = true;
        _strange = _weak = 0;
    }

    private void Follow(SignalHistory history, double frequency, double fit)
    {
        var reading = _meter.Measure(history, _string);
        _evidence = Math.Min(6, _evidence + Evidence(reading));
        Trace?.Invoke($"  follow {reading.Note:F3} share {reading.Share:F2} drift {reading.Drift:F1} len {reading.Length*1000:F0} age {reading.Age*1000:F0} unc {reading.Uncertainty:F1} growth {reading.Growth:F2} ev {_evidence:F2}");
        _strange = fit > 0.6 && !IsSame(frequency, reading) ? _strange + 1 : 0;
        _weak = reading.Share < 0.25 || reading.Drift > 30 ? _weak + 1 : 0;
        if (_evidence < -0.5)
        {
            _caution = 130;
            Sounds = false;
        }
        if (_strange >= 4 || _weak >= 4)
            Sounds = false;
        if (!Sounds)
        {
            _seen = 0;
            _evidence = 0;
            return;
        }
        _string = reading;
    }
}
