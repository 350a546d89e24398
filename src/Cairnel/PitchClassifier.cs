using Cairnel.Analysis;

namespace Cairnel;

/// <summary>Reports the pitch that sounds and the energy of each note, once per hop.</summary>
internal sealed class PitchClassifier : AudioComponent
{
    /// <summary>The minimum energy of a note, since callers take 0 for "not analysed yet".</summary>
    private const float MinEnergy = 1;

    /// <summary>The minimum level of a tone, in dB below the strongest.</summary>
    private const float MinToneDecibels = -36;

    private readonly float[] _hopSamples;
    private readonly float[] _energies = new float[ChordDetector.NoteCount];
    private readonly Snapshots _results = new(Parameter.ResultCount);
    private readonly EchoReference _echoReference;

    /// <summary>Created with the first samples, since its tables take longer than a frame.</summary>
    private SignalAnalyser? _analyser;
    private int _filledSamples;

    /// <summary>Whether the notes of the latest strum could be told apart after the previous hop.</summary>
    private bool _wasStrumHeard;

    private volatile float _attack = 0.05f;
    private volatile float _decay = 0.1f;
    private volatile float _lowNote = 40;
    private volatile float _highNote = 84;
    private volatile bool _acceptsVoices;

    /// <param name="hopSize">The number of samples between two analyses.</param>
    /// <param name="reference">What the application plays; null for nothing.</param>
    public PitchClassifier(int hopSize, EchoReference? reference = null)
    {
        if (hopSize is < 128 or > 2048)
            throw new ArgumentOutOfRangeException(nameof(hopSize), hopSize, "a hop has 128 to 2048 samples");
        _hopSamples = new float[hopSize];
        _echoReference = reference ?? new();
        _results.Next[Parameter.F0] = -1;
        _results.Publish();
    }

    /// <summary>Resets the analysis, since samples from before a pause don't matter.</summary>
    public override void Begin()
    {
        _analyser = null;
        _filledSamples = 0;
        Array.Clear(_energies);
        Array.Clear(_results.Next);
        _results.Next[Parameter.F0] = -1;
        _results.Publish();
    }

    public override void Process(ReadOnlySpan<float> samples)
    {
        while (!samples.IsEmpty)
        {
            var part = samples[..Math.Min(samples.Length, _hopSamples.Length - _filledSamples)];
            part.CopyTo(_hopSamples.AsSpan(_filledSamples));
            samples = samples[part.Length..];
            _filledSamples += part.Length;
            if (_filledSamples < _hopSamples.Length)
                return;
            _filledSamples = 0;
            Analyse();
        }
    }

    public override float Get(int index)
    {
        var results = _results.Published;
        return index switch
        {
            Parameter.Attack => _attack,
            Parameter.Decay => _decay,
            Parameter.LowNote => _lowNote,
            Parameter.HighNote => _highNote,
            Parameter.AcceptsVoices => _acceptsVoices ? 1 : 0,
            _ => (uint)index < results.Length ? results[index] : 0,
        };
    }

    public override void Get(int index, Span<float> values) =>
        _results.Published.AsSpan(index, values.Length).CopyTo(values);

    public override void Set(int index, float value)
    {
        if (!float.IsFinite(value))
            return;
        switch (index)
        {
            case Parameter.Attack: _attack = Math.Max(0, value); break;
            case Parameter.Decay: _decay = Math.Max(0, value); break;
            case Parameter.LowNote: _lowNote = value; break;
            case Parameter.HighNote: _highNote = value; break;
            case Parameter.AcceptsVoices: _acceptsVoices = value > 0; break;
        }
    }

    private void Analyse()
    {
        var lowest = (int)Math.Clamp(_lowNote, 0, ChordDetector.NoteCount - 1);
        var highest = (int)Math.Clamp(_highNote, lowest, ChordDetector.NoteCount - 1);
        var analyser = _analyser ??= new SignalAnalyser(SampleInput.Rate, _hopSamples.Length, _echoReference);
        analyser.String.AcceptsVoices = _acceptsVoices;
        analyser.Process(_hopSamples, lowest, highest);
        UpdateEnergies(analyser, lowest, highest);

        var results = _results.Next;
        var tracker = analyser.String;
        var isInRange = tracker.IsSounding && tracker.Note > lowest - 0.5 && tracker.Note < highest + 0.5;
        var total = EnergyScale.FromPower(tracker.TotalPower);
        _energies.CopyTo(results, Parameter.BinEnergy);
        results[Parameter.F0] = isInRange ? (float)tracker.Note : -1;
        results[Parameter.TotalEnergy] = total;
        results[Parameter.WinnerEnergy] = isInRange ? (float)(tracker.Power / tracker.TotalPower) * total : 0;
        results[Parameter.LacksFundamental] = isInRange && tracker.LacksFundamental ? 1 : 0;
        results[Parameter.CurrentRmsEnergy] = MathF.Sqrt(Level.Power(_hopSamples));
        results[Parameter.ToneCount] = analyser.Gate.IsOpen ? WriteTones(analyser.Chord.Tones, results) : 0;
        results[Parameter.SecondsSinceStrum] = (float)analyser.Gate.SecondsSinceStrum;
        results[Parameter.IsDrowned] = analyser.Gate.IsDrowned ? 1 : 0;
        _results.Publish();
    }

    /// <summary>Writes the tones to the parameters.</summary>
    /// <returns>The number of tones.</returns>
    private static int WriteTones(ReadOnlySpan<Peak> tones, float[] results)
    {
        var strongest = PeakList.SilentPower;
        foreach (var tone in tones)
            strongest = Math.Max(strongest, tone.Power);
        var count = 0;
        foreach (var tone in tones)
        {
            var level = 10 * MathF.Log10(tone.Power / strongest);
            if (level < MinToneDecibels || count == Parameter.MaxTones)
                continue;
            results[Parameter.TonePitch + count] = 69 + 12 * MathF.Log2(tone.Frequency / 440);
            results[Parameter.ToneLevel + count++] = level;
        }

        return count;
    }

    /// <summary>Smooths the energy of each note with the attack and decay times. Notes outside the range have
    /// none.</summary>
    private void UpdateEnergies(SignalAnalyser analyser, int lowest, int highest)
    {
        var seconds = (float)_hopSamples.Length / SampleInput.Rate;
        float rise = 1 - MathF.Exp(-seconds / _attack), fall = 1 - MathF.Exp(-seconds / _decay);
        var loudness = EnergyScale.FromPower(analyser.Chord.TotalPower);
        var isStrumHeard = analyser.Gate.IsOpen && analyser.Chord.IsSettled;
        // What still sounds of the strum before would complete a chord that isn't played.
        if (isStrumHeard && !_wasStrumHeard)
            Array.Fill(_energies, MinEnergy);
        _wasStrumHeard = isStrumHeard;
        for (var note = 0; note < _energies.Length; note++)
        {
            if (note < lowest || note > highest)
            {
                _energies[note] = 0;
                continue;
            }
            var target = MinEnergy + (analyser.Gate.IsOpen ? loudness * analyser.Chord.Presence[note] : 0);
            _energies[note] += (target > _energies[note] ? rise : fall) * (target - _energies[note]);
        }
    }
}
