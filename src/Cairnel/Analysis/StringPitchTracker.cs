namespace Cairnel.Analysis;

/// <summary>Tracks the string that sounds: finds it, measures it, and drops it when it has faded. Voices and hum have a
/// pitch as well, so each reading counts as evidence for or against a string.</summary>
internal sealed class StringPitchTracker
{
    /// <summary>The minimum fit of a pitch that may be a string, as <see cref="NoteSearch.Find"/> returns it.</summary>
    private const double MinFit = 0.5;

    /// <summary>The evidence from which on a string is reported.</summary>
    private const double MinEvidence = 0.3;
    /// <summary>The evidence from which on a sound is certainly a string.</summary>
    private const double CertainEvidence = 6;
    /// <summary>The evidence at which a string is dropped.</summary>
    private const double DropEvidence = -0.5;

    /// <summary>The evidence from which on a string is reported while somebody speaks.</summary>
    private const double MinEvidenceDuringSpeech = 3;

    /// <summary>The seconds after which a voice or an earlier string is forgotten.</summary>
    private const double MemorySeconds = 1.5;

    /// <summary>The seconds after the onset until the pitch of a string is steady.</summary>
    private const double SettledSeconds = 0.17;

    /// <summary>The length of the hops for which the evidence of a reading is given.</summary>
    private const double UsualHopSeconds = 512 / 44100.0;

    /// <summary>The minimum part of a string's power that its fundamental has, even with a small microphone.</summary>
    private const double MinFundamentalShare = 0.001;

    /// <summary>The minimum periods in a reading that tells whether there is a fundamental. In shorter ones, other
    /// strings reach into its place.</summary>
    private const double MinFundamentalPeriods = 8;

    private readonly Spectrum _spectrum;
    private readonly NoiseFloor _noiseFloor;
    private readonly PeakList _peaks = new();
    private readonly PartialMeter _meter;
    private readonly float[] _thresholds;
    private readonly double _hopSeconds;
    private StringReading _string;
    private double _candidateFrequency;
    private double _evidence;
    private double _soundingSeconds;

    /// <summary>For how much longer the fundamental was there than missing. Below 0 it was missing for
    /// longer.</summary>
    private double _fundamentalSeconds;
    private double _secondsSinceVoice = MemorySeconds;
    private double _secondsSinceString = MemorySeconds;
    private int _candidateHops;
    private int _weakHops;
    private int _octaveErrorHops;

    public StringPitchTracker(float rate, int hop)
    {
        _hopSeconds = hop / rate;
        _spectrum = new Spectrum(2048, rate, 3000);
        _noiseFloor = new NoiseFloor(_spectrum, hop / rate);
        _thresholds = new float[_spectrum.Power.Length];
        _meter = new PartialMeter(rate, _noiseFloor);
    }

    /// <summary>Whether every clear pitch counts, including voices.</summary>
    public bool AcceptsVoices { get; set; }

    /// <summary>Whether a string sounds.</summary>
    public bool IsSounding { get; private set; }

    /// <summary>The MIDI note of the string, with a fraction.</summary>
    public double Note => _string.Note;

    /// <summary>Whether only overtones sound. Small bodies and microphones weaken the fundamental, but two strings that
    /// are struck together also seem to be a much lower one.</summary>
    public bool LacksFundamental => _fundamentalSeconds < 0;

    /// <summary>The power of the string.</summary>
    public double Power { get; private set; }

    /// <summary>The power of the signal above the background noise.</summary>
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
            TotalPower = Math.Max(Power, _string.TotalPower - _noiseFloor.TotalPower);
        }
        else
        {
            // A possible note is learned as noise more slowly.
            _noiseFloor.Update(_spectrum, seconds: _candidateHops > 2 ? 3 : 0.4f);
            Power = 0;
            TotalPower = Math.Max(0, _spectrum.TotalPower - 1.3 * _noiseFloor.TotalPower);
        }
    }

    /// <summary>Searches for a pitch, and counts in how many hops it stays the same.</summary>
    private void Search(SignalHistory history)
    {
        _spectrum.Update(history);
        _noiseFloor.Limit(_spectrum);
        _noiseFloor.FillThresholds(_thresholds);
        _peaks.Find(_spectrum, _thresholds);
        var (frequency, fit) = NoteSearch.Find(
            _peaks.Peaks, _secondsSinceString < MemorySeconds ? _string.Frequency : 0,
            AcceptsVoices ? NoteSearch.HighestWhistleHertz : NoteSearch.HighestStringHertz);
        if (fit < MinFit)
            _candidateHops = 0;
        else
            _candidateHops = StringReading.AreNear(frequency, _candidateFrequency) ? _candidateHops + 1 : 1;
        _candidateFrequency = frequency;
    }

    /// <summary>Decides whether a pitch belongs to a string.</summary>
    private void Judge(SignalHistory history)
    {
        var estimate = new StringReading { Frequency = _candidateFrequency, Stiffness = StringReading.UsualStiffness };
        var reading = _meter.Measure(history, estimate);
        var isPlucked = reading.SecondsSinceOnset < SettledSeconds && reading.Power > 4 * _string.Power;
        if (_secondsSinceString < MemorySeconds && IsSameString(_candidateFrequency, _string.Frequency, isPlucked))
            reading = _meter.Measure(history, _string);
        // A pitch is judged from its second hop on, so it has no evidence from earlier ones then.
        _evidence = (_candidateHops == 2 ? 0 : Math.Max(0, _evidence)) + RateReading(reading);
        SuspectVoice(reading);
        if (_evidence < (_secondsSinceVoice < MemorySeconds ? MinEvidenceDuringSpeech : MinEvidence))
            return;
        _string = reading;
        _weakHops = 0;
        _soundingSeconds = 0;
        _fundamentalSeconds = 0;
        CountFundamental(reading);
        IsSounding = true;
    }

    private void Track(SignalHistory history)
    {
        _soundingSeconds += _hopSeconds;
        var reading = _meter.Measure(history, _string);
        CountFundamental(reading);
        // A string whose peg is turned changes its pitch like a voice, but has long been accepted by then.
        if (_evidence < CertainEvidence || reading.SecondsSinceOnset < SettledSeconds)
            _evidence = Math.Min(CertainEvidence, _evidence + RateReading(reading));
        SuspectVoice(reading);
        _weakHops = reading.PowerShare < 0.25 || reading.Drift > 30 ? _weakHops + 1 : 0;
        // Another string replaces this one sooner if this one isn't the loudest any more. While this one dominates,
        // only a newly struck one does; otherwise two ringing strings would alternate.
        var isPlucked = reading.SecondsSinceOnset < SettledSeconds;
        var isOtherString = !IsSameString(_candidateFrequency, reading.Frequency, isPlucked) && (
            isPlucked || reading.PowerShare < 0.8);
        var isReplaced = isOtherString && _candidateHops >= (reading.PowerShare < 0.5 ? 2 : 4);
        IsSounding = _evidence >= DropEvidence && _weakHops < 4 && !isReplaced;
        // The last reading already belongs to the new string, so it isn't compared with the old one. Near the
        // background noise, what seems new is the rest of the old string.
        if (isReplaced && reading.TotalPower > 12 * _noiseFloor.TotalPower)
            _secondsSinceString = MemorySeconds;
        if (IsSounding)
            _string = CorrectOctave(reading);
    }

    /// <summary>Corrects the octave. The thump of the body can make a string seem an octave lower at first.</summary>
    private StringReading CorrectOctave(in StringReading reading)
    {
        _octaveErrorHops = reading.Multiple > 1 && _soundingSeconds < 0.3 ? _octaveErrorHops + 1 : 0;
        return _octaveErrorHops < 3 ? reading : reading with { Frequency = reading.PartialFrequency(reading.Multiple) };
    }

    /// <summary>Recognises a voice, whose pitch still changes after the thump of a body would be over.</summary>
    private void SuspectVoice(in StringReading reading)
    {
        var isLoud = reading.TotalPower > 4 * _noiseFloor.TotalPower;
        if (_evidence < DropEvidence && reading.SecondsSinceOnset > 0.12 && reading.PowerShare > 0.6 && isLoud)
            _secondsSinceVoice = 0;
    }

    /// <summary>Rates a reading as evidence for a string. Voices change in pitch and level, noise has more than its
    /// tones, and hum keeps its level. The values are for hops of 512 samples, and scaled for others.</summary>
    private double RateReading(in StringReading reading)
    {
        if (AcceptsVoices)
            return reading.PowerShare < 0.4 ? -1 : CertainEvidence;
        // The thump of the body also disturbs a string at first, but fades fast.
        var allowedDrift = reading.SecondsSinceOnset < 0.08 && reading.PowerRatio < 0.9 ? 25 : 6;
        var evidence = Math.Clamp(1 - reading.Drift / allowedDrift, -1, 0.5);
        if (reading.WindowSeconds < reading.SecondsSinceOnset)
            evidence -= 0.35;
        if (reading.PowerRatio is > 1.5 or < 0.15)
            evidence -= 0.5;
        if (reading.WindowSeconds > 0.14 && reading.PowerRatio is > 0.97 and < 1.03)
            evidence = -0.5;
        if (reading.PowerShare < 0.4)
            evidence = -1;
        return evidence * _hopSeconds / UsualHopSeconds;
    }

    private void CountFundamental(in StringReading reading)
    {
        if (reading.WindowSeconds * reading.Frequency >= MinFundamentalPeriods)
            _fundamentalSeconds += reading.FundamentalShare >= MinFundamentalShare ? _hopSeconds : -_hopSeconds;
    }

    /// <summary>Whether a frequency belongs to the string that was measured before. The rest of a fading string can
    /// seem one or more octaves off; right after a string was struck, that is another string.</summary>
    private static bool IsSameString(double frequency, double stringFrequency, bool isPlucked)
    {
        var ratio = Math.Max(frequency / stringFrequency, stringFrequency / frequency);
        return StringReading.AreNear(ratio, isPlucked ? 1 : Math.Round(ratio));
    }
}
