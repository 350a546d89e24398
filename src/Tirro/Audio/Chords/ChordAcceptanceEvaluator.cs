using global::Cairnel;
using Modules.Audio.Tuner;
using Orvo.Music.Instrument;

namespace Modules.Audio.Chords;

/// <summary>Hears whether the wanted notes sound together.</summary>
public class ChordAcceptanceEvaluator : PitchClassifierProcessor
{
    private const int Notes = 128;

    /// <summary>Decibels against the loudest tone: of a string that was plucked, and of one that brings
    /// overtones.</summary>
    private const float MinPluckDecibels = -20;
    private const float MinBaseDecibels = -26;

    /// <summary>Decibels by which a string's overtone may exceed its own tone.</summary>
    private const float MaxOvertoneDecibels = 6;

    /// <summary>Seconds in which no hand plucks more than two strings.</summary>
    private const double StrumSeconds = 0.1;

    /// <summary>In frets, from the open strings on.</summary>
    private const int ReachFrets = 7;

    private readonly float[] _pitchClassEnergy = new float[Notes];
    private readonly (float Pitch, float Level)[] _tones = new (float, float)[Parameter.MaxTones];
    private readonly HashSet<int> _chordNotes = [];

    /// <summary>When each was first heard.</summary>
    private readonly Dictionary<int, double> _plucked = [];
    private HeldOverChord _heldOver;
    private bool _chordIsPending;
    private bool _isStrummed;

    public int LowNoteLimit { get; set; } = 40;

    /// <summary>The first note that no longer counts.</summary>
    public int HighNoteLimit { get; set; } = 80;

    /// <summary>Seconds in which the energy of a note rises and falls.</summary>
    public float BinAttack { get; init; } = 0.05f;

    public float BinDecay { get; init; } = 0.1f;

    /// <summary>Of the wanted notes against all others.</summary>
    public float RequiredChordPecentage { get; init; } = 0.6f;

    /// <summary>Of the faintest wanted note against all others.</summary>
    public float RequiredWeakestNoteRatio { get; init; } = 0.1f;

    /// <summary>All notes together are the chord.</summary>
    public bool AcceptsStrums { get; set; } = true;

    /// <summary>The strings may be plucked one after the other, where a slow round is enough. A strum is
    /// none.</summary>
    public bool AcceptsPlucks { get; set; }

    /// <summary>The notes of a round that are enough, where a chord is over before all of its strings are
    /// plucked.</summary>
    public int RequiredPlucks { get; set; } = int.MaxValue;

    public SceneEvent OnAcceptChord { get; } = [];

    /// <summary>How far the faintest note has come: 0 while it is no stronger than any other, 1 when it is strong
    /// enough.</summary>
    public SceneEvent<float> OnUpdateCompleteness { get; } = [];

    /// <summary>The energies of the wanted notes together, and of the faintest one, against all others.</summary>
    public (float Chord, float WeakestNote) Ratios { get; private set; }

    public bool IsWanted(int note) => _chordNotes.Contains(note);

    /// <summary>The last that was heard of a note.</summary>
    public float EnergyOf(int note) => _pitchClassEnergy[note];

    /// <summary>All that rings of the latest strum, as <see cref="StrumResult"/> takes it; nothing between
    /// strums.</summary>
    public ReadOnlySpan<(float Pitch, float Level)> ReadTones()
    {
        var count = ActiveAndEnabled && HasInstance ? (int)GetParameter(Parameter.Tones) : 0;
        for (var i = 0; i < count; i++)
            _tones[i] = (GetParameter(Parameter.TonePitch + i), GetParameter(Parameter.ToneLevel + i));
        return _tones.AsSpan(0, count);
    }

    /// <summary>Only notes that the instrument has in its first frets are listened for.</summary>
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

    /// <summary>What rang before a pause isn't played after it.</summary>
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
        var plucked = AcceptsPlucks && _chordNotes.Count > 0
            ? (float)_plucked.Count / Math.Min(RequiredPlucks, _chordNotes.Count) : 0;
        if (plucked >= 1 || isStrummed)
        {
            // Whoever hears of it may want the next chord at once.
            _chordIsPending = false;
            OnAcceptChord.Raise();
        }

        var strummed = AcceptsStrums && !_heldOver.IsUndecided ? Completeness(Ratios.WeakestNote) : 0;
        OnUpdateCompleteness.Raise(Math.Max(plucked, strummed));
    }

    /// <summary>The first strings of a round have faded when the last one is plucked. A string's own tone is often
    /// weaker than its overtones, so what no lower tone explains counts as well as what rings loudest.</summary>
    private void UpdatePlucks()
    {
        var now = Stage.Running.Clock.Time;
        var tones = ReadTones();
        _isStrummed &= tones.Length > 0;
        if (_isStrummed)
            return;
        foreach (var (pitch, level) in tones)
        {
            if ((int)MathF.Round(pitch) is var note && _chordNotes.Contains(note)
                && (level >= 0 || level > MinPluckDecibels && !IsOvertone(pitch, level, tones)))
            {
                _plucked.TryAdd(note, now);
            }
        }

        int[] atOnce = [.. _plucked.Where(heard => now - heard.Value < StrumSeconds).Select(static heard => heard.Key)];
        _isStrummed = atOnce.Length > 2;
        if (_isStrummed)
            Array.ForEach(atOnce, note => _plucked.Remove(note));
    }

    /// <summary>An overtone belongs to a string that rings below it. What is far louder than that has a string of its
    /// own: the octave is often plucked while the lower one still rings.</summary>
    private static bool IsOvertone(float pitch, float own, ReadOnlySpan<(float Pitch, float Level)> tones)
    {
        foreach (var (below, level) in tones)
        {
            if (level > Math.Max(MinBaseDecibels, own - MaxOvertoneDecibels)
                && MathF.Round(pitch - below) is 12 or 19 or 24)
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

    /// <summary>In silence all notes are alike, and each has its even share of the others.</summary>
    private float Completeness(float weakest)
    {
        var others = Math.Min(Notes, HighNoteLimit) - Math.Max(0, LowNoteLimit) - _chordNotes.Count;
        var even = others > 0 ? 1f / others : 0;
        return even < RequiredWeakestNoteRatio
            ? Math.Max(0, (weakest - even) / (RequiredWeakestNoteRatio - even))
            : weakest / RequiredWeakestNoteRatio;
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
        var other = sum - target;
        return other > 0 ? (target / other, weakest / other) : (0, 0);
    }
}
