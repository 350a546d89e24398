using Cairnel.Analysis;

namespace Cairnel;

/// <summary>Tells which note sounds and how strong each note is, once a hop.</summary>
internal sealed class PitchClassifier : AudioComponent
{
    private const int Notes = 128;

    /// <summary>Callers take 0 for "not heard yet", so a silent note keeps a trace of energy.</summary>
    private const float Trace = 1;

    private readonly float[] _hop;
    private readonly float[] _energies = new float[Notes];
    private readonly SignalHistory _history = new(ChordEar.Samples, SampleInput.Rate);
    private readonly StringEar _string;
    private readonly ChordEar _chord = new(SampleInput.Rate);
    private readonly Snapshots _found = new(Parameter.CurrentRmsEnergy + 1);
    private int _filled;
    private volatile float _attack = 0.05f, _decay = 0.1f, _lowNote = 40, _highNote = 84;

    public PitchClassifier(int hopSize)
    {
        if (hopSize is < 64 or > 4096)
            throw new ArgumentOutOfRangeException(nameof(hopSize), hopSize, "a hop has 64 to 4096 samples");
        _hop = new float[hopSize];
        _string = new StringEar(SampleInput.Rate, hopSize);
    }

    public override void Begin()
    {
        _filled = 0;
        _history.Clear();
    }

    public override void Hear(ReadOnlySpan<float> samples)
    {
        while (!samples.IsEmpty)
        {
            var part = samples[..Math.Min(samples.Length, _hop.Length - _filled)];
            part.CopyTo(_hop.AsSpan(_filled));
            samples = samples[part.Length..];
            _filled += part.Length;
            if (_filled < _hop.Length)
                return;
            _filled = 0;
            Analyse();
        }
    }

    public override float Get(int index)
    {
        var found = _found.Finished;
        return index switch
        {
            Parameter.Attack => _attack,
            Parameter.Decay => _decay,
            Parameter.LowNote => _lowNote,
            Parameter.HighNote => _highNote,
            _ => (uint)index < found.Length ? found[index] : 0,
        };
    }

    public override void Set(int index, float value)
    {
        switch (index)
        {
            case Parameter.Attack: _attack = value; break;
            case Parameter.Decay: _decay = value; break;
            case Parameter.LowNote: _lowNote = value; break;
            case Parameter.HighNote: _highNote = value; break;
        }
    }

    private void Analyse()
    {
        _history.Add(_hop);
        _string.Listen(_history);
        _chord.Listen(_history);

        var next = _found.Next;
        var note = _string.Sounds ? (float)_string.Note : -1;
        if (note < _lowNote - 0.5f || note > _highNote + 0.5f)
            note = -1;
        next[Parameter.F0] = note;
        next[Parameter.TotalEnergy] = EnergyScale.FromPower(_string.Total);
        next[Parameter.WinnerEnergy] = note < 0 ? 0 : (float)(_string.Power / _string.Total) * next[Parameter.TotalEnergy];
        FollowNotes();
        _energies.CopyTo(next, Parameter.BinEnergy);
        _found.Finish();
    }

    private void FollowNotes()
    {
        var seconds = (float)_hop.Length / SampleInput.Rate;
        float rise = 1 - MathF.Exp(-seconds / _attack), fall = 1 - MathF.Exp(-seconds / _decay);
        for (var note = 0; note < Notes; note++)
        {
            if (note < _lowNote || note > _highNote)
            {
                _energies[note] = 0;
                continue;
            }
            var heard = Trace + 1e7f * _chord.Notes[note];
            _energies[note] += (heard > _energies[note] ? rise : fall) * (heard - _energies[note]);
        }
    }
}
