namespace Cairnel.Analysis;

/// <summary>Follows the one string that sounds: finds it, measures it, and lets it go when it has faded. Voices and hum
/// have a pitch too, so every reading is also a piece of evidence for or against a string.</summary>
internal sealed class StringPitchTracker
{
    private const double GoodFit = 0.5;

    /// <summary>Evidence that shows a sound, that makes it surely a string, and that drops it.</summary>
    private const double LikelyEvidence = 0.3;
    private const double CertainEvidence = 6;
    private const double UnlikelyEvidence = -0.5;

    /// <summary>While somebody talks, a string has to prove itself for longer.</summary>
    private const double VoiceEvidence = 3;

    /// <summary>Seconds until a voice, or a string that rang, is forgotten.</summary>
    private const double MemorySeconds = 1.5;

    /// <summary>A string that was struck longer ago than this is known well; what rings is the rest of it.</summary>
    private const double SettledSeconds = 0.17;

    private const double UsualHopSeconds = 512 / 44100.0;

    private readonly Spectrum _spectrum;
    private readonly NoiseFloor _noiseFloor;
    private readonly PeakList _peaks = new();
    private readonly PartialMeter _meter;
    private readonly float[] _thresholds;
    private readonly double _hopSeconds;
    private Reading _string;
    private double _candidate;
    private double _evidence;
    private double _soundingSeconds;
    private double _secondsSinceVoice = MemorySeconds;
    private double _secondsSinceString = MemorySeconds;
    private int _candidateHops;
    private int _weakHops;
    private int _hollowHops;

    public StringPitchTracker(float rate, int hop)
    {
        _hopSeconds = hop / rate;
        _spectrum = new Spectrum(2048, rate, 3000);
        _noiseFloor = new NoiseFloor(_spectrum, hop / rate);
        _thresholds = new float[_spectrum.Power.Length];
        _meter = new PartialMeter(rate, _noiseFloor);
    }

    /// <summary>Every clear pitch counts as a string's, also one that is sung.</summary>
    public bool AcceptsVoices { get; set; }

    /// <summary>Whether a string sounds.</summary>
    public bool IsSounding { get; private set; }

    /// <summary>The MIDI note of the string that sounds, with its fraction.</summary>
    public double Note => _string.Note;

    /// <summary>The power of the string.</summary>
    public double Power { get; private set; }

    /// <summary>The power of all that sounds beyond the noise of the room.</summary>
    public double TotalPower { get; private set; }

    public void Process(SignalHistory history)
    {
        _secondsSinceVoice += _hopSeconds;
        _secondsSinceString += _hopSeconds;
        Search(history);
        if (IsSounding)
            Track(history);
        if (!IsSounding && _candidateHops >= 2)
            Judge(history);

        if (IsSounding)
        {
            _secondsSinceString = 0;
            _noiseFloor.DiscardPending();
            Power = _string.Power;
            TotalPower = Math.Max(Power, _string.Total - _noiseFloor.TotalPower);
        }
        else
        {
            // What looks like a note may still turn out to be one, so the room takes its time to learn it.
            _noiseFloor.Update(_spectrum, seconds: _candidateHops > 2 ? 3 : 0.4f);
            Power = 0;
            TotalPower = Math.Max(0, _spectrum.TotalPower - 1.3 * _noiseFloor.TotalPower);
        }
    }

    /// <summary>Looks for a pitch without expecting any, and counts how often in a row it is the same.</summary>
    private void Search(SignalHistory history)
    {
        _spectrum.Update(history);
        _noiseFloor.Limit(_spectrum);
        _noiseFloor.FillThresholds(_thresholds);
        _peaks.Find(_spectrum, _thresholds);
        var (frequency, fit) = NoteSearch.Find(
            _peaks.Peaks, _secondsSinceString < MemorySeconds ? _string.Frequency : 0,
            AcceptsVoices ? NoteSearch.HighestWhistleHertz : NoteSearch.HighestStringHertz);
        if (fit < GoodFit)
            _candidateHops = 0;
        else
            _candidateHops = Reading.AreNear(frequency, _candidate) ? _candidateHops + 1 : 1;
        _candidate = frequency;
    }

    /// <summary>Decides whether the pitch that was found is a string's.</summary>
    private void Judge(SignalHistory history)
    {
        var guess = new Reading { Frequency = _candidate, Stiffness = Reading.UsualStiffness };
        var reading = _meter.Measure(history, guess);
        var plucked = reading.Age < SettledSeconds && reading.Power > 4 * _string.Power;
        if (_secondsSinceString < MemorySeconds && IsSame(_candidate, _string.Frequency, plucked))
            reading = _meter.Measure(history, _string);
        _evidence = (_candidateHops == 2 ? 0 : Math.Max(0, _evidence)) + Evidence(reading);
        SuspectVoice(reading);
        if (_evidence < (_secondsSinceVoice < MemorySeconds ? VoiceEvidence : LikelyEvidence))
            return;
        _string = reading;
        _weakHops = 0;
        _soundingSeconds = 0;
        IsSounding = true;
    }

    private void Track(SignalHistory history)
    {
        _soundingSeconds += _hopSeconds;
        var reading = _meter.Measure(history, _string);
        // Who turns the peg makes a string wander like a voice, but by then it has long proved to be a string.
        if (_evidence < CertainEvidence || reading.Age < SettledSeconds)
            _evidence = Math.Min(CertainEvidence, _evidence + Evidence(reading));
        SuspectVoice(reading);
        _weakHops = reading.Share < 0.25 || reading.Drift > 30 ? _weakHops + 1 : 0;
        // Another string is believed sooner when this one is no longer the loudest. While this one is nearly all that
        // is heard, only a pluck begins another, or two that ring on would take turns.
        var plucked = reading.Age < SettledSeconds;
        var another = !IsSame(_candidate, reading.Frequency, plucked) && (plucked || reading.Share < 0.8);
        var replaced = another && _candidateHops >= (reading.Share < 0.5 ? 2 : 4);
        IsSounding = _evidence >= UnlikelyEvidence && _weakHops < 4 && !replaced;
        // What was read last is already the new one's, so nothing is left of the old one to compare with. But near the
        // noise of the room what seems new is the rest of the old one.
        if (replaced && reading.Total > 12 * _noiseFloor.TotalPower)
            _secondsSinceString = MemorySeconds;
        if (IsSounding)
            _string = Correct(reading);
    }

    /// <summary>The thump of a struck body can make a string look an octave lower. Soon after, that shows.</summary>
    private Reading Correct(in Reading reading)
    {
        _hollowHops = reading.Multiple > 1 && _soundingSeconds < 0.3 ? _hollowHops + 1 : 0;
        return _hollowHops < 3 ? reading : reading with { Frequency = reading.Partial(reading.Multiple) };
    }

    /// <summary>A voice wanders on when the thump of a struck body would be over.</summary>
    private void SuspectVoice(in Reading reading)
    {
        var loud = reading.Total > 4 * _noiseFloor.TotalPower;
        if (_evidence < UnlikelyEvidence && reading.Age > 0.12 && reading.Share > 0.6 && loud)
            _secondsSinceVoice = 0;
    }

    /// <summary>How much a reading speaks for a string. Voices wander and swell, noise is more than its tones, and hum
    /// stays as loud as it is. The figures are for hops of 512 samples; shorter ones say less each.</summary>
    private double Evidence(in Reading reading)
    {
        if (AcceptsVoices)
            return reading.Share < 0.4 ? -1 : CertainEvidence;
        // At first the thump of the body makes a string wander too, but that fades at once.
        var allowed = reading.Age < 0.08 && reading.Growth < 0.9 ? 25 : 6;
        var evidence = Math.Clamp(1 - reading.Drift / allowed, -1, 0.5);
        if (reading.Length < reading.Age)
            evidence -= 0.35;
        if (reading.Growth is > 1.5 or < 0.15)
            evidence -= 0.5;
        if (reading.Length > 0.14 && reading.Growth is > 0.97 and < 1.03)
            evidence = -0.5;
        if (reading.Share < 0.4)
            evidence = -1;
        return evidence * _hopSeconds / UsualHopSeconds;
    }

    /// <summary>What is left of a fading string can look like a higher or a lower one. A new one begins with a
    /// pluck.</summary>
    private static bool IsSame(double frequency, double known, bool plucked)
    {
        var ratio = Math.Max(frequency / known, known / frequency);
        return Reading.AreNear(ratio, plucked ? 1 : Math.Round(ratio));
    }
}
