using global::Cairnel;
using Modules.Audio.Tuner;
using Orvo.Music.Instrument;

namespace Modules.Audio.Chords;

/// <summary>Listens for a chord, and raises an event when all of its notes sound together.</summary>
public class ChordAcceptanceEvaluator : PitchClassifierProcessor
{
    private const int NoteCount = 128;

    /// <summary>The minimum level of a plucked string, in dB below the loudest tone.</summary>
    private const float MinPluckDecibels = -20;

    /// <summary>The minimum level of a strummed string, in dB below the loudest tone.</summary>
    private const float MinStrumDecibels = -8;

    /// <summary>The minimum level of a string whose overtones are recognised, in dB below the loudest tone.</summary>
    private const float MinFundamentalDecibels = -26;

    /// <summary>How much louder than its fundamental an overtone may be, in dB.</summary>
    private const float MaxOvertoneDecibels = 6;

    /// <summary>If more than two strings begin within these seconds, they were strummed and not plucked.</summary>
    private const double StrumSeconds = 0.1;

    /// <summary>The number of frets that are listened for, from the open strings.</summary>
    private const int ListenedFrets = 7;

    private readonly float[] _noteEnergies = new float[NoteCount];
    private readonly (float Pitch, float Level)[] _tones = new (float, float)[Parameter.MaxTones];
    private readonly HashSet<int> _chordNotes = [];

    /// <summary>The notes of the chord that have been plucked so far, with the time at which each was first
    /// heard.</summary>
    private readonly Dictionary<int, double> _plucked = [];
    private HeldOverChord _heldOver;
    private bool _isChordPending;

    /// <summary>Whether more than two strings were struck at once, so that the sounding tones aren't plucks.</summary>
    private bool _isStrummed;

    /// <summary>The lowest note that is listened for, as a MIDI number.</summary>
    public int LowNoteLimit { get; set; } = 40;

    /// <summary>The MIDI number after the highest note that is listened for.</summary>
    public int HighNoteLimit { get; set; } = 80;

    /// <summary>How quickly the measured energy of a note rises, in seconds.</summary>
    public float BinAttack { get; init; } = 0.05f;

    /// <summary>How quickly the measured energy of a note falls, in seconds.</summary>
    public float BinDecay { get; init; } = 0.1f;

    /// <summary>The minimum ratio of the energy of the chord's notes to the energy of all other notes.</summary>
    public float RequiredChordPecentage { get; init; } = 0.6f;

    /// <summary>The minimum energy of the faintest note of the chord, relative to the energy of all other
    /// notes.</summary>
    public float RequiredWeakestNoteRatio { get; init; } = 0.1f;

    /// <summary>Whether a strum counts, in which all notes sound together.</summary>
    public bool AcceptsStrums { get; set; } = true;

    /// <summary>The seconds until a strum is meant for the next chord; negative from then on.</summary>
    public float SecondsToStrum { get; set; } = float.PositiveInfinity;

    /// <summary>Whether strings that are plucked one after the other count, even slowly. Strums don't count as
    /// plucks.</summary>
    public bool AcceptsPlucks { get; set; }

    /// <summary>How many of the chord's notes have to be plucked. Chords that don't last long enough for all strings
    /// need fewer.</summary>
    public int RequiredPlucks { get; set; } = int.MaxValue;

    /// <summary>Raised once, when the chord is recognised.</summary>
    public SceneEvent OnAcceptChord { get; } = [];

    /// <summary>Raised once a frame while a chord is expected, with how much of it is heard: 0 for nothing, and 1 or
    /// more for the whole chord.</summary>
    public SceneEvent<float> OnUpdateCompleteness { get; } = [];

    /// <summary>The energy of the chord's notes, and that of the faintest of them, each relative to the energy of all
    /// other notes.</summary>
    public (float Chord, float WeakestNote) Ratios { get; private set; }

    /// <summary>Whether the results are up to date. Without a microphone, the last ones stay.</summary>
    private bool HasResults => ActiveAndEnabled && HasInstance && Stage.Running.Microphone.IsHearing;

    /// <summary>Whether strums may be missed, since the song is loud in the microphone.</summary>
    public bool IsDrowned => HasResults && GetParameter(Parameter.IsDrowned) > 0;

    public bool IsInChord(int note) => _chordNotes.Contains(note);

    /// <summary>The last energy that was measured for a note.</summary>
    public float GetEnergy(int note) => _noteEnergies[note];

    /// <summary>Reads the tones of the sounding strum: MIDI notes with a fraction, and levels in dB below the loudest.
    /// The result is empty between strums, and valid until the next call.</summary>
    public ReadOnlySpan<(float Pitch, float Level)> ReadTones()
    {
        if (!HasResults)
            return [];
        // The count and the tones have to be of the same strum.
        Span<float> results = stackalloc float[Parameter.SecondsSinceStrum - Parameter.ToneCount];
        GetParameters(Parameter.ToneCount, results);
        var count = (int)results[0];
        var pitches = results[(Parameter.TonePitch - Parameter.ToneCount)..];
        var levels = results[(Parameter.ToneLevel - Parameter.ToneCount)..];
        for (var i = 0; i < count; i++)
            _tones[i] = (pitches[i], levels[i]);
        return _tones.AsSpan(0, count);
    }

    /// <summary>Limits the notes to those of the instrument's first frets.</summary>
    public void SetInstrument(IFretboardFingering instrument)
    {
        var strings = Enumerable.Range(0, instrument.StringCount).Select(s => instrument.PitchForFretOnString(s, 0));
        LowNoteLimit = strings.Min();
        HighNoteLimit = strings.Max() + ListenedFrets;
        if (HasInstance)
            SetLimits();
    }

    /// <summary>Begins to listen for a chord with these notes, as MIDI numbers.</summary>
    public void SetTargetPitches(IEnumerable<int> pitches)
    {
        int[] notes = [.. pitches];
        Log.Message("[Chord] Tracking pitches: " + string.Join(", ", notes));
        _chordNotes.Clear();
        _chordNotes.UnionWith(notes);
        _plucked.Clear();
        _heldOver.Begin(IsHeard(CalculateRatios()), Stage.Running.Clock.Time);
        _isChordPending = true;
    }

    public void ClearTargetPitches()
    {
        _chordNotes.Clear();
        _isChordPending = false;
    }

    /// <summary>Clears the energies, since what sounded before a pause isn't played after it.</summary>
    protected override void EnableStep()
    {
        Array.Clear(_noteEnergies);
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
        UpdateEnergies();
        Ratios = CalculateRatios();
        if (!_isChordPending)
            return;
        var now = Stage.Running.Clock.Time;
        var secondsSinceStrum = GetParameter(Parameter.SecondsSinceStrum);
        var countsStrum = AcceptsStrums && secondsSinceStrum + SecondsToStrum >= 0;
        var isStrumAccepted = countsStrum && _heldOver.TryAccept(IsHeard(Ratios), now, now - secondsSinceStrum);
        if (AcceptsPlucks)
            UpdatePlucks();
        var pluckProgress = AcceptsPlucks && _chordNotes.Count > 0
            ? (float)_plucked.Count / Math.Min(RequiredPlucks, _chordNotes.Count) : 0;
        if (pluckProgress >= 1 || isStrumAccepted)
        {
            // A handler may set the next chord at once.
            _isChordPending = false;
            OnAcceptChord.Raise();
        }

        var strumProgress = countsStrum && !_heldOver.IsUndecided ? CalculateCompleteness(Ratios) : 0;
        OnUpdateCompleteness.Raise(Math.Max(pluckProgress, strumProgress));
    }

    private void UpdateEnergies()
    {
        if (!HasResults)
        {
            Array.Clear(_noteEnergies);
            return;
        }

        Span<float> energies = stackalloc float[NoteCount];
        GetParameters(Parameter.BinEnergy, energies);
        for (var note = Math.Max(0, LowNoteLimit); note < Math.Min(NoteCount, HighNoteLimit); note++)
        {
            if (energies[note] > 0)
                _noteEnergies[note] = energies[note];
        }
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
        HashSet<int> loudNotes = [];
        foreach (var (pitch, level) in tones)
        {
            var note = (int)MathF.Round(pitch);
            var isPlucked = level >= 0 || (level > MinPluckDecibels && !IsOvertone(pitch, level, tones));
            if (isPlucked && _chordNotes.Contains(note))
                _plucked.TryAdd(note, now);
            if (isPlucked && level > MinStrumDecibels && note < HighNoteLimit)
                loudNotes.Add(note);
        }

        int[] simultaneous =
            [.. _plucked.Where(heard => now - heard.Value < StrumSeconds).Select(static heard => heard.Key)];
        // A song out of a loudspeaker adds the notes that a wrong strum lacks.
        var isWrongStrum = AcceptsStrums && loudNotes.Count > 2 && !loudNotes.IsSubsetOf(_chordNotes);
        _isStrummed = simultaneous.Length > 2 || isWrongStrum;
        if (_isStrummed)
            Array.ForEach(simultaneous, note => _plucked.Remove(note));
    }

    /// <summary>Whether a tone is the overtone of a lower string. If it is much louder than that, it was plucked
    /// itself, since a lower string often still rings.</summary>
    private static bool IsOvertone(float pitch, float level, ReadOnlySpan<(float Pitch, float Level)> tones)
    {
        foreach (var (lowerPitch, lowerLevel) in tones)
        {
            if (lowerLevel > Math.Max(MinFundamentalDecibels, level - MaxOvertoneDecibels)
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

    /// <summary>Returns how strong the faintest note is: 0 if it is as strong as any other note, as in silence, and 1
    /// if it is strong enough. Another chord has 0, even if it contains all notes of this one.</summary>
    private float CalculateCompleteness((float Chord, float WeakestNote) ratios)
    {
        if (ratios.Chord < RequiredChordPecentage)
            return 0;
        var otherNoteCount = Math.Min(NoteCount, HighNoteLimit) - Math.Max(0, LowNoteLimit) - _chordNotes.Count;
        var evenShare = otherNoteCount > 0 ? 1f / otherNoteCount : 0;
        return evenShare < RequiredWeakestNoteRatio
            ? Math.Max(0, (ratios.WeakestNote - evenShare) / (RequiredWeakestNoteRatio - evenShare))
            : ratios.WeakestNote / RequiredWeakestNoteRatio;
    }

    private (float Chord, float WeakestNote) CalculateRatios()
    {
        if (_chordNotes.Count == 0)
            return (0, 0);
        float chordEnergy = 0, weakestEnergy = float.MaxValue, totalEnergy = 0;
        foreach (var note in _chordNotes)
        {
            chordEnergy += _noteEnergies[note];
            weakestEnergy = Math.Min(weakestEnergy, _noteEnergies[note]);
        }

        for (var note = Math.Max(0, LowNoteLimit); note < Math.Min(NoteCount, HighNoteLimit); note++)
            totalEnergy += _noteEnergies[note];
        var otherEnergy = totalEnergy - chordEnergy;
        return otherEnergy > 0 ? (chordEnergy / otherEnergy, weakestEnergy / otherEnergy) : (0, 0);
    }
}
