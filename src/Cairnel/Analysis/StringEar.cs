namespace Cairnel.Analysis;

/// <summary>Follows the one string that sounds: finds it, measures it, and lets it go when it has faded.</summary>
internal sealed class StringEar
{
    private const double GoodFit = 0.6;

    /// <summary>Evidence at which a sound is shown, at which it surely is a string, and at which it is dropped.</summary>
    private const double Likely = 0.3, Certain = 6, Unlikely = -0.5;

    /// <summary>Where a voice was taken for a string a moment ago, the next string has to prove itself.</summary>
    private const double LikelyAmongVoices = 2.5;

    /// <summary>Hops that pass until a voice or a string is forgotten.</summary>
    private const int Memory = 130;

    private readonly Spectrum _spectrum;
    private readonly RoomNoise _room;
    private readonly PeakList _peaks = new();
    private readonly PartialMeter _meter;
    private readonly float[] _floor;
    private Reading _string;
    private double _candidate, _evidence;
    private int _seen, _weak, _sinceVoice = Memory, _sinceString = Memory;

    public StringEar(float rate, int hop)
    {
        _spectrum = new Spectrum(2048, rate, 5000);
        _room = new RoomNoise(_spectrum, hop / rate);
        _floor = new float[_spectrum.Power.Length];
        _meter = new PartialMeter(rate, _room);
    }

    public static Action<string>? Trace;
    /// <summary>Whether a string sounds.</summary>
    public bool Sounds { get; private set; }

    /// <summary>The MIDI note of the string that sounds, with its fraction.</summary>
    public double Note => _string.Note;

    /// <summary>The power of the string.</summary>
    public double Power { get; private set; }

    /// <summary>The power of all that sounds beyond the noise of the room.</summary>
    public double Total { get; private set; }

    public void Listen(SignalHistory history)
    {
        _spectrum.Look(history);
        _room.Exceeded(_floor);
        _peaks.Find(_spectrum, _floor);
        var (frequency, fit) = NoteSearch.Find(_peaks.Peaks, _sinceString < Memory ? _string.Frequency : 0);
        Trace?.Invoke($"peaks {_peaks.Peaks.Length} f {frequency:F2} fit {fit:F2} note {Math.Log2(frequency / 440) * 12 + 69:F2}");
        _seen = fit < GoodFit ? 0 : Math.Abs(Math.Log2(frequency / _candidate)) < 0.04 ? _seen + 1 : 1;
        _candidate = frequency;
        _sinceVoice++;
        _sinceString++;

        if (Sounds)
            Follow(history);
        if (!Sounds && _seen >= 2)
            Seek(history);

        if (Sounds)
        {
            _sinceString = 0;
            _room.Forget();
            Power = _string.Power;
            Total = Math.Max(Power, _string.Total - _room.Total);
        }
        else
        {
            // What looks like a note may still turn out to be one, so the room takes its time to learn it.
            _room.Hear(_spectrum.Power, seconds: _seen > 2 ? 3 : 0.4f);
            Power = 0;
            Total = Math.Max(0, _spectrum.Total - 1.3 * _room.Total);
        }
    }

    private void Seek(SignalHistory history)
    {
        var reading = _meter.Measure(history, new Reading { Frequency = _candidate, Stiffness = Reading.UsualStiffness });
        if (_sinceString < Memory && IsSame(_candidate, _string with { Age = reading.Age }))
            reading = _meter.Measure(history, _string);
        _evidence = _seen == 2 ? 0 : Math.Max(-1, _evidence);
        _evidence += Evidence(reading);
        Trace?.Invoke($"  seek {reading.Note:F3} share {reading.Share:F2} drift {reading.Drift:F1} len {reading.Length*1000:F0} age {reading.Age*1000:F0} unc {reading.Uncertainty:F1} growth {reading.Growth:F2} ev {_evidence:F2}");
        if (_evidence < (_sinceVoice < Memory ? LikelyAmongVoices : Likely))
            return;
        _string = reading;
        _weak = 0;
        Sounds = true;
    }

    private void Follow(SignalHistory history)
    {
        var reading = _meter.Measure(history, _string);
        // Who turns the peg makes a string wander too, but by then it has long proved to be one.
        if (_evidence < Certain || reading.Age < 0.17)
            _evidence = Math.Min(Certain, _evidence + Evidence(reading));
        Trace?.Invoke($"  follow {reading.Note:F3} share {reading.Share:F2} drift {reading.Drift:F1} len {reading.Length*1000:F0} age {reading.Age*1000:F0} unc {reading.Uncertainty:F1} growth {reading.Growth:F2} ev {_evidence:F2}");
        _weak = reading.Share < 0.25 || reading.Drift > 30 ? _weak + 1 : 0;
        var replaced = _seen >= (reading.Share < 0.5 ? 2 : 4) && !IsSame(_candidate, reading);
        if (_evidence < Unlikely)
            _sinceVoice = 0;
        Sounds = _evidence >= Unlikely && _weak < 4 && !replaced;
        if (Sounds)
            _string = reading;
    }

    /// <summary>How much one reading speaks for a string. Voices wander, and hum stays as loud as it is.</summary>
    private static double Evidence(in Reading reading)
    {
        if (reading.Share < 0.4)
            return -1;
        if (reading.Length > 0.14 && reading.Growth is > 0.97 and < 1.03)
            return -0.5;
        var evidence = Math.Clamp(1 - reading.Drift / 6, -1, 0.5);
        return reading.Length < reading.Age || reading.Growth is > 1.5 or < 0.15 ? evidence - 0.5 : evidence;
    }

    /// <summary>What is left of a fading string can look like a higher or a lower one. A new one begins with a pluck.</summary>
    private static bool IsSame(double frequency, in Reading reading)
    {
        var ratio = Math.Max(frequency / reading.Frequency, reading.Frequency / frequency);
        if (reading.Age > 0.17)
            ratio /= Math.Round(ratio);
        return Math.Abs(Math.Log2(ratio)) < 0.04;
    }
}
