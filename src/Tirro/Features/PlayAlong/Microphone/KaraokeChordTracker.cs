using Modules.Audio.Chords;
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>Judges which chords of a song the learner has played.</summary>
public sealed class KaraokeChordTracker : ChordAcceptanceEvaluator
{
    private readonly HashSet<string> _unknownChords = [];
    private IStringInstrumentDefinition? _instrumentDefinition;
    private string? _expectedChord;

    public KaraokeChordTracker() => Judge = new(this);

    /// <summary>Finds out what was wrong with strums that aren't the expected chord.</summary>
    public StrumJudge Judge { get; }

    /// <summary>What was heard of the song; null until one begins.</summary>
    public Playthrough? CurrentPlaythrough { get; private set; }

    public ChordHistoryDatapoint CurrentChordDatapoint => CurrentPlaythrough?.Datapoint ?? default;

    /// <summary>Sets the instrument, whose fingerings provide the notes of each chord.</summary>
    public void SetInstrumentDefinition(IStringInstrumentDefinition definition)
    {
        _instrumentDefinition = definition;
        if (_expectedChord is not null)
            SetTargetPitches(GetPitchesForChord(_expectedChord));
    }

    /// <summary>Begins a song, with no chords counted yet.</summary>
    public void Begin(string songId) => Resume(new(songId, Stage.Running.Clock.UtcNow.UtcDateTime));

    /// <summary>Continues a song that the learner had left.</summary>
    public void Resume(Playthrough playthrough)
    {
        CurrentPlaythrough = playthrough;
        StopTracking();
    }

    /// <summary>Sets the chord to listen for, and counts it as due; null stops listening.</summary>
    /// <param name="chord">The name of the chord.</param>
    /// <param name="position">Where the chord begins in the song, in measures. If that is the current chord, it isn't
    /// counted again.</param>
    public void SetTargetChord(string? chord, float? position = null)
    {
        if (CurrentPlaythrough is not { } playthrough)
            return;
        if (chord is null)
        {
            StopTracking();
            Judge.Stop();
            return;
        }

        if (playthrough.IsAutosaved)
            Save(playthrough).Catch(static error => Log.Error(error));
        playthrough.Expect(chord, position);
        if (playthrough.IsChordHeard)
            return;
        Log.Message("Expecting " + chord);
        _expectedChord = chord;
        if (_instrumentDefinition is not { } instrument)
            return;
        SetTargetPitches(GetPitchesForChord(chord));
        if (instrument.Chords.Contains(chord))
            Judge.Expect(instrument, chord, []);
    }

    /// <summary>Returns the MIDI notes of a chord, or none if the instrument lacks the chord.</summary>
    public IEnumerable<int> GetPitchesForChord(string chord)
    {
        if (_instrumentDefinition is not { } instrument)
            return [];
        if (instrument.Chords.Contains(chord))
            return instrument.PitchesOf(chord);
        if (_unknownChords.Add(chord))
            Log.Warning($"[Chord] The instrument has no chord '{chord}'.");
        return [];
    }

    /// <summary>Saves what was heard to the learner's history. From then on it is saved again at every chord.</summary>
    public Promise CompleteSong()
    {
        if (CurrentPlaythrough is not { } playthrough)
            return Promise.Rejected(new InvalidOperationException("Song not begun"));
        playthrough.IsAutosaved = true;
        return Save(playthrough);
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        OnAcceptChord.AddListener(CountChord);
    }

    private static Promise Save(Playthrough playthrough)
    {
        var played = playthrough.Datapoint;
        return CoreModelLocator.CoreModel.CursorChordHistory().SwapAndCommit(history => history.With(played));
    }

    private void CountChord()
    {
        if (CurrentPlaythrough is not { } playthrough || _expectedChord is not { Length: > 0 } chord)
            return;
        Log.Attention("Detected chord " + chord);
        playthrough.CountChord();
        StopTracking();
    }

    private void StopTracking()
    {
        _expectedChord = null;
        ClearTargetPitches();
    }
}
