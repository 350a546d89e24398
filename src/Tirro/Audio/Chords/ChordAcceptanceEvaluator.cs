using global::Cairnel;
using Modules.Audio.Tuner;
using Orvo.Music.Instrument;

namespace Modules.Audio.Chords;

/// <summary>Listens for a chord, and raises an event when all of its notes sound together.</summary>
public class ChordAcceptanceEvaluator : PitchClassifierProcessor
{
    private const int Notes = 128;

    /// <summary>The minimum level of a plucked string, in dB below the loudest tone.</summary>
    private const float MinPluckDecibels = -20;
    /// <summary>The minimum level of a string whose overtones are recognised, in dB below the loudest tone.</summary>
    private const float MinBaseDecibels = -26;

    /// <summary>How much louder than its fundamental an overtone may be, in dB.</summary>
    private const float MaxOvertoneDecibels = 6;

    /// <summary>The seconds within which a hand can't pluck more than two strings.</summary>
    private const double StrumSeconds = 0.1;

    /// <summary>The number of frets that are listened for, from the open strings.</summary>
    private const int ReachFrets = 7;

    private readonly float[] _pitchClassEnergy = new float[Notes];
    private readonly (float Pitch, float Level)[] _tones = new (float, float)[Parameter.MaxTones];
    private readonly HashSet<int> _chordNotes = [];

    /// <summary>The notes of the chord that have been plucked so far, with the time at which each was first
    /// heard.</summary>
    private readonly Dictionary<int, double> _plucked = [];
    private HeldOverChord _heldOver;
    private bool _chordIsPending;
    /// <summary>Whether more than two strings were struck at once, so that the sounding tones aren't plucks.</summary>
    private bool _isStrummed;

    public int LowNoteLimit { get; set; } = 40;

    /// <summary>The upper limit of the notes, which isn't included.</summary>
    public int HighNoteLimit { get; set; } = 80;

    /// <summary>The seconds in which the energy of a note rises.</summary>
    public float BinAttack { get; init; } = 0.05f;

    /// <summary>The seconds in which the energy of a note falls.</summary>
    public float BinDecay { get; init; } = 0.1f;

    /// <summary>The minimum energy of the chord's notes, relative to the energy of all other notes.</summary>
    public float RequiredChordPecentage { get; init; } = 0.6f;

    /// <summary>The minimum energy of the faintest note of the chord, relative to the energy of all other
    /// notes.</summary>
    public float RequiredWeakestNoteRatio { get; init; } = 0.1f;

    /// <summary>Whether a strum counts, in which all notes sound together.</summary>
    public bool AcceptsStrums { get; set; } = true;

    /// <summary>Whether strings that are plucked one after the other count, even slowly. Strums don't count as
    /// plucks.</summary>
    public bool AcceptsPlucks { get; set; }

    /// <summary>How many of the chord's notes have to be plucked. Chords that don't last long enough for all strings
    /// need fewer.</summary>
    public int RequiredPlucks { get; set; } = int.MaxValue;

    public SceneEvent OnAcceptChord { get; } = [];

    /// <summary>Raised with the progress of the faintest note: 0 if it is no stronger than any other, and 1 if it is
    /// strong enough.</summary>
    public SceneEvent<float> OnUpdateCompleteness { get; } = [];

    /// <summary>The energy of the chord's notes, and that of the faintest of them, each relative to the energy of all
    /// other notes.</summary>
    public (float Chord, float WeakestNote) Ratios { get; private set; }

    public bool IsWanted(int note) => _chordNotes.Contains(note);

    /// <summary>The last energy that was measured for a note.</summary>
    public float EnergyOf(int note) => _pitchClassEnergy[note];

    /// <summary>Reads the tones of the latest strum, with levels in dB below the loudest. It is empty between
    /// strums.</summary>
    public ReadOnlySpan<(float Pitch, float Level)> ReadTones()
    {
        var count = ActiveAndEnabled && HasInstance ? (int)GetParameter(Parameter.Tones) : 0;
        for (var i = 0; i < count; i++)
            _tones[i] = (GetParameter(Parameter.TonePitch + i), GetParameter(Parameter.ToneLevel + i));
        return _tones.AsSpan(0, count);
    }

    /// <summary>Limits the notes to those of the instrument's first frets.</summary>
    public void SetInstrument(IFretboardFingering instrument)
    {
        var strings = Enumerable.Range(0, instrument.StringCount).Select(s => instrument.PitchForFretOnString(s, 0));
        LowNoteLimit = strings.Min();
        HighNoteLimit = strings.Max() + ReachFrets;
        if (HasInstance)
            SetLimits();
    }

    public void SetTargetPitches(IEnumerable<int> pitches)
    {
        int[] notes = [.. pitches];
        Log.Message("[Chord] Tracking pitches: " + string.Join(", ", notes));
        _chordNotes.Clear();
        _chordNotes.UnionWith(notes);
        _plucked.Clear();
        _heldOver.Begin(IsHeard(Evaluate()), Stage.Running.Clock.Time);
        _chordIsPending = true;
    }

    public void ClearTargetPitches()
    {
        _chordNotes.Clear();
        _chordIsPending = false;
    }

    /// <summary>Clears the energies, since what sounded before a pause isn't played after it.</summary>
    protected override void EnableStep()
    {
        Array.Clear(_pitchClassEnergy);
        base.EnableStep();
    }

    protected override void StartStep()
    {
        SetLimits();
        SetParameter(Parameter.Attack, BinAttack);
        SetParameter(Parameter.Decay, BinDecay);
    }

    protected override void UpdateStep()
    {
        for (var note = Math.Max(0, LowNoteLimit); note < Math.Min(Notes, HighNoteLimit); note++)
        {
            if (GetParameter(Parameter.BinEnergy + note) is > 0 and var energy)
                _pitchClassEnergy[note] = energy;
        }

        Ratios = Evaluate();
        if (!_chordIsPending)
            return;
        var now = Stage.Running.Clock.Time;
        var latestStroke = now - GetParameter(Parameter.SecondsSinceStroke);
        var isStrummed = AcceptsStrums && _heldOver.Accepts(IsHeard(Ratios), now, latestStroke);
        if (AcceptsPlucks)
            UpdatePlucks();
        var pluckProgress = AcceptsPlucks && _chordNotes.Count > 0
            ? (float)_plucked.Count / Math.Min(RequiredPlucks, _chordNotes.Count) : 0;
        if (pluckProgress >= 1 || isStrummed)
        {
            // A handler may set the next chord at once.
            _chordIsPending = false;
            OnAcceptChord.Raise();
        }

        var strumProgress = AcceptsStrums && !_heldOver.IsUndecided ? Completeness(Ratios.WeakestNote) : 0;
        OnUpdateCompleteness.Raise(Math.Max(pluckProgress, strumProgress));
    }

    /// <summary>Collects the notes that were plucked, since the first ones have faded when the last is plucked. A tone
    /// counts if it is the loudest, or isn't the overtone of a lower one.</summary>
    private void UpdatePlucks()
    {
        var now = Stage.Running.Clock.Time;
        var tones = ReadTones();
        _isStrummed &= tones.Length > 0;
        if (_isStrummed)
            return;
        foreach (var (pitch, level) in tones)
        {
            var note = (int)MathF.Round(pitch);
            var isPlucked = level >= 0 || (level > MinPluckDecibels && !IsOvertone(pitch, level, tones));
            if (isPlucked && _chordNotes.Contains(note))
                _plucked.TryAdd(note, now);
        }

        int[] simultaneous =
            [.. _plucked.Where(heard => now - heard.Value < StrumSeconds).Select(static heard => heard.Key)];
        _isStrummed = simultaneous.Length > 2;
        if (_isStrummed)
            Array.ForEach(simultaneous, note => _plucked.Remove(note));
    }

    /// <summary>Whether a tone is the overtone of a lower string. If it is much louder than that, it was plucked
    /// itself, since a lower string often still rings.</summary>
    private static bool IsOvertone(float pitch, float level, ReadOnlySpan<(float Pitch, float Level)> tones)
    {
        foreach (var (lowerPitch, lowerLevel) in tones)
        {
            if (lowerLevel > Math.Max(MinBaseDecibels, level - MaxOvertoneDecibels)
                // The first overtones are 12, 19 and 24 semitones above their string.
                && MathF.Round(pitch - lowerPitch) is 12 or 19 or 24)
            {
                return true;
            }
        }

        return false;
    }

    private void SetLimits()
    {
        SetParameter(Parameter.LowNote, LowNoteLimit);
        SetParameter(Parameter.HighNote, HighNoteLimit);
    }

    private bool IsHeard((float Chord, float WeakestNote) ratios) =>
        ratios.Chord >= RequiredChordPecentage && ratios.WeakestNote >= RequiredWeakestNoteRatio;

    /// <summary>Returns the progress of the faintest note, from 0 on. In silence all notes have equal shares of the
    /// energy, which counts as 0.</summary>
    private float Completeness(float weakestRatio)
    {
        var otherNotes = Math.Min(Notes, HighNoteLimit) - Math.Max(0, LowNoteLimit) - _chordNotes.Count;
        var evenShare = otherNotes > 0 ? 1f / otherNotes : 0;
        return evenShare < RequiredWeakestNoteRatio
            ? Math.Max(0, (weakestRatio - evenShare) / (RequiredWeakestNoteRatio - evenShare))
            : weakestRatio / RequiredWeakestNoteRatio;
    }

    private (float Chord, float Weakest) Evaluate()
    {
        if (_chordNotes.Count == 0)
            return (0, 0);
        float target = 0, weakest = float.MaxValue, sum = 0;
        foreach (var note in _chordNotes)
        {
            target += _pitchClassEnergy[note];
            weakest = Math.Min(weakest, _pitchClassEnergy[note]);
        }

        for (var note = Math.Max(0, LowNoteLimit); note < Math.Min(Notes, HighNoteLimit); note++)
            sum += _pitchClassEnergy[note];
        var otherNotes = sum - target;
        return otherNotes > 0 ? (target / otherNotes, weakest / otherNotes) : (0, 0);
    }
}
