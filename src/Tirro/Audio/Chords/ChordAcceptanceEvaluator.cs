using Modules.Audio.Tuner;
using global::Cairnel;
using Orvo.Music.Instrument;

namespace Modules.Audio.Chords;

/// Hears whether the wanted notes sound together.
public class ChordAcceptanceEvaluator : PitchClassifierProcessor
{
    private const int Notes = 128;

    /// In frets, from the open strings on.
    private const int ReachOfHand = 7;

    private readonly float[] _pitchClassEnergy = new float[Notes];
    private readonly HashSet<int> _chordNotes = [];
    private bool _chordIsPending;

    public int LowNoteLimit { get; set; } = 40;

    /// The first note that no longer counts.
    public int HighNoteLimit { get; set; } = 80;

    /// Seconds in which the energy of a note rises and falls.
    public float BinAttack { get; init; } = 0.05f;

    public float BinDecay { get; init; } = 0.1f;

    /// Of the wanted notes against all others.
    public float RequiredChordPecentage { get; init; } = 0.6f;

    /// Of the faintest wanted note against all others.
    public float RequiredWeakestNoteRatio { get; init; } = 0.1f;

    public SceneEvent OnAcceptChord { get; } = [];

    /// How far the faintest note has come: 0 while it is no stronger than any other, 1 when it is strong enough.
    public SceneEvent<float> OnUpdateCompleteness { get; } = [];

    /// The energies of the wanted notes together, and of the faintest one, against all others.
    public (float Chord, float WeakestNote) Ratios { get; private set; }

    public bool IsWanted(int note) => _chordNotes.Contains(note);

    /// The last that was heard of a note.
    public float EnergyOf(int note) => _pitchClassEnergy[note];

    /// Only notes that the instrument has in its first frets are listened for.
    public void ListenTo(IFretboardFingering instrument)
    {
        var strings = Enumerable.Range(0, instrument.StringCount).Select(s => instrument.PitchForFretOnString(s, 0));
        (LowNoteLimit, HighNoteLimit) = (strings.Min(), strings.Max() + ReachOfHand);
        if (HasInstance)
            SetLimits();
    }

    public void SetTargetPitches(IEnumerable<int> pitches)
    {
        int[] notes = [.. pitches];
        Log.Message("[Chord] Tracking pitches: " + string.Join(", ", notes));
        _chordNotes.Clear();
        _chordNotes.UnionWith(notes);
        _chordIsPending = true;
    }

    public void ClearTargetPitches()
    {
        _chordNotes.Clear();
        _chordIsPending = false;
    }

    /// What rang before a pause isn't played after it.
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
            if (GetParameter(Parameter.BinEnergy + note) is > 0 and var energy)
                _pitchClassEnergy[note] = energy;
        Ratios = Evaluate();
        if (!_chordIsPending)
            return;
        var (chord, weakest) = Ratios;
        if (chord >= RequiredChordPecentage && weakest >= RequiredWeakestNoteRatio)
        {
            // Whoever hears of it may want the next chord at once.
            _chordIsPending = false;
            OnAcceptChord.Raise();
        }

        OnUpdateCompleteness.Raise(Completeness(weakest));
    }

    private void SetLimits()
    {
        SetParameter(Parameter.LowNote, LowNoteLimit);
        SetParameter(Parameter.HighNote, HighNoteLimit);
    }

    /// In silence all notes are alike, and each has its even share of the others.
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
