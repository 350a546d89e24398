namespace Cairnel.Analysis;

/// <summary>Follows the one string that sounds: finds it, measures it, and lets it go when it has faded. Voices and hum
/// have a pitch too, so every reading is also a piece of evidence for or against a string.</summary>
internal sealed class StringPitchTracker
{
    private const double GoodFit = 0.5;

    /// <summary>Evidence that shows a sound, that makes it surely a string, and that drops it.</summary>
    private const double Likely = 0.3, Certain = 6, Unlikely = -0.5;

    /// <summary>While somebody talks, a string has to prove itself for longer.</summary>
    private const double LikelyAmongVoices = 3;

    /// <summary>Seconds until a voice, or a string that rang, is forgotten.</summary>
    private const double Memory = 1.5;

    /// <summary>A string that was struck longer ago than this is known well; what rings is the rest of it.</summary>
    private const double Settled = 0.17;

    private const double UsualHop = 512 / 44100.0;

    private readonly Spectrum _spectrum;
    private readonly NoiseFloor _room;
    private readonly PeakList _peaks = new();
    private readonly PartialMeter _meter;
    private readonly float[] _floor;
    private readonly double _hopSeconds;
    private Reading _string;
    private double _candidate, _evidence, _sounding, _sinceVoice = Memory, _sinceString = Memory;
    private int _seen, _weak, _hollow;

    public StringPitchTracker(float rate, int hop)
    {
        _hopSeconds = hop / rate;
        _spectrum = new Spectrum(2048, rate, 3000);
        _room = new NoiseFloor(_spectrum, hop / rate);
        _floor = new float[_spectrum.Power.Length];
        _meter = new PartialMeter(rate, _room);
    }

    /// <summary>Every clear pitch counts as a string's, also one that is sung.</summary>
    public bool TakesVoices { get; set; }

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
        _sinceVoice += _hopSeconds;
        _sinceString += _hopSeconds;
        Search(history);
        if (Sounds)
            Follow(history);
        if (!Sounds && _seen >= 2)
            Judge(history);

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
            _room.Hear(_spectrum, seconds: _seen > 2 ? 3 : 0.4f);
            Power = 0;
            Total = Math.Max(0, _spectrum.Total - 1.3 * _room.Total);
        }
    }

    /// <summary>Looks for a pitch without expecting any, and counts how often in a row it is the same.</summary>
    private void Search(SignalHistory history)
    {
        _spectrum.Look(history);
        _room.Bound(_spectrum);
        _room.Exceeded(_floor);
        _peaks.Find(_spectrum, _floor);
        var (frequency, fit) = NoteSearch.Find(
            _peaks.Peaks, _sinceString < Memory ? _string.Frequency : 0,
            TakesVoices ? NoteSearch.HighestWhistle : NoteSearch.HighestString);
        if (fit < GoodFit)
            _seen = 0;
        else
            _seen = Reading.AreNear(frequency, _candidate) ? _seen + 1 : 1;
        _candidate = frequency;
    }

    /// <summary>Decides whether the pitch that was found is a string's.</summary>
    private void Judge(SignalHistory history)
    {
        var guess = new Reading { Frequency = _candidate, Stiffness = Reading.UsualStiffness };
        var reading = _meter.Measure(history, guess);
        var plucked = reading.Age < Settled && reading.Power > 4 * _string.Power;
        if (_sinceString < Memory && IsSame(_candidate, _string.Frequency, plucked))
            reading = _meter.Measure(history, _string);
        _evidence = (_seen == 2 ? 0 : Math.Max(0, _evidence)) + Evidence(reading);
        SuspectVoice(reading);
        if (_evidence < (_sinceVoice < Memory ? LikelyAmongVoices : Likely))
            return;
        _string = reading;
        _weak = 0;
        _sounding = 0;
        Sounds = true;
    }

    private void Follow(SignalHistory history)
    {
        _sounding += _hopSeconds;
        var reading = _meter.Measure(history, _string);
        // Who turns the peg makes a string wander like a voice, but by then it has long proved to be a string.
        if (_evidence < Certain || reading.Age < Settled)
            _evidence = Math.Min(Certain, _evidence + Evidence(reading));
        SuspectVoice(reading);
        _weak = reading.Share < 0.25 || reading.Drift > 30 ? _weak + 1 : 0;
        // Another string is believed sooner when this one is no longer the loudest. While this one is nearly all that
        // is heard, only a pluck begins another, or two that ring on would take turns.
        var plucked = reading.Age < Settled;
        var another = !IsSame(_candidate, reading.Frequency, plucked) && (plucked || reading.Share < 0.8);
        var replaced = another && _seen >= (reading.Share < 0.5 ? 2 : 4);
        Sounds = _evidence >= Unlikely && _weak < 4 && !replaced;
        // What was read last is already the new one's, so nothing is left of the old one to compare with. But near the
        // noise of the room what seems new is the rest of the old one.
        if (replaced && reading.Total > 12 * _room.Total)
            _sinceString = Memory;
        if (Sounds)
            _string = Correct(reading);
    }

    /// <summary>The thump of a struck body can make a string look an octave lower. Soon after, that shows.</summary>
    private Reading Correct(in Reading reading)
    {
        _hollow = reading.Multiple > 1 && _sounding < 0.3 ? _hollow + 1 : 0;
        return _hollow < 3 ? reading : reading with { Frequency = reading.Partial(reading.Multiple) };
    }

    /// <summary>A voice wanders on when the thump of a struck body would be over.</summary>
    private void SuspectVoice(in Reading reading)
    {
        var loud = reading.Total > 4 * _room.Total;
        if (_evidence < Unlikely && reading.Age > 0.12 && reading.Share > 0.6 && loud)
            _sinceVoice = 0;
    }

    /// <summary>How much a reading speaks for a string. Voices wander and swell, noise is more than its tones, and hum
    /// stays as loud as it is. The figures are for hops of 512 samples; shorter ones say less each.</summary>
    private double Evidence(in Reading reading)
    {
        if (TakesVoices)
            return reading.Share < 0.4 ? -1 : Certain;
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
        return evidence * _hopSeconds / UsualHop;
    }

    /// <summary>What is left of a fading string can look like a higher or a lower one. A new one begins with a
    /// pluck.</summary>
    private static bool IsSame(double frequency, double known, bool plucked)
    {
        var ratio = Math.Max(frequency / known, known / frequency);
        return Reading.AreNear(ratio, plucked ? 1 : Math.Round(ratio));
    }
}
