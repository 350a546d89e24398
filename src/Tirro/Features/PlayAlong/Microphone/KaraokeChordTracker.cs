using Orvo.Music.Instrument;
using Tirro.Model;

namespace Modules.Audio.Chords;

using Promise = Orvo.Core.Promise;

/// <summary>Counts which chords of a song the learner has played.</summary>
public sealed class KaraokeChordTracker : ChordAcceptanceEvaluator
{
    /// <summary>How often each chord was expected, and how often it was heard.</summary>
    private readonly OrderedDictionary<string, (int Targets, int Repetitions)> _chords = [];

    /// <summary>Strums that tell something about the whole song.</summary>
    private const int Enough = 4;

    private readonly HashSet<string> _unknownChords = [];
    private int _strums, _untuned;
    private IStringInstrumentDefinition? _instrumentDefinition;
    private string? _trackChordLabel;
    private string _currentSongId = "";
    private DateTime _currentSessionTimestamp;

    private bool _hasBegun;

    /// <summary>The song counts as played, so nothing of it may get lost however it ends.</summary>
    private bool _isKept;

    public KaraokeChordTracker() => Judge = new(this);

    /// <summary>Listens to all strums, also to those that aren't the chord.</summary>
    public StrumJudge Judge { get; }

    /// <summary>The learner has strummed, whatever it was.</summary>
    public bool HasHeardStrums => _strums >= Enough;

    /// <summary>There were chords to play, and somebody who listened.</summary>
    public bool HasChords => _chords.Count > 0;

    /// <summary>It is the tuning that keeps chords from sounding right.</summary>
    public bool IsOutOfTune => HasHeardStrums && 2 * _untuned > _strums;

    public ChordHistoryDatapoint CurrentChordDatapoint => new()
    {
        songId = _currentSongId, timeStamp = _currentSessionTimestamp, labels = [.. _chords.Keys],
        repetitions = [.. _chords.Values.Select(static chord => chord.Repetitions)],
        totalChords = [.. _chords.Values.Select(static chord => chord.Targets)],
        percentages = [.. _chords.Values.Select(static chord => (float)chord.Repetitions / chord.Targets)],
    };

    public void SetInstrumentDefinition(IStringInstrumentDefinition definition)
    {
        _instrumentDefinition = definition;
        if (_trackChordLabel is not null)
            SetTargetPitches(GetPitchesForChord(_trackChordLabel));
    }

    public void Begin(string songId)
    {
        (_currentSongId, _currentSessionTimestamp, _hasBegun) = (songId, Stage.Running.Clock.UtcNow.UtcDateTime, true);
        _chords.Clear();
        _isKept = false;
        (_strums, _untuned) = (0, 0);
        StopTracking();
    }

    /// <summary>None where nothing is to be played.</summary>
    public void SetTargetChord(string? chord)
    {
        if (!_hasBegun)
            return;
        if (_isKept)
            Keep().Catch(static error => Log.Error(error));
        if (chord is null)
        {
            StopTracking();
            Judge.Rest();
            return;
        }

        Log.Message("Expecting " + chord);
        _trackChordLabel = chord;
        var (targets, repetitions) = _chords.GetValueOrDefault(chord);
        _chords[chord] = (targets + 1, repetitions);
        if (_instrumentDefinition is not { } instrument)
            return;
        SetTargetPitches(GetPitchesForChord(chord));
        if (instrument.Chords.Contains(chord))
            Judge.Expect(instrument, chord, []);
    }

    /// <summary>A chord that the instrument does not know has no notes, and the song goes on.</summary>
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

    /// <summary>What the learner has strummed to the song, right or wrong.</summary>
    public void CountStrum(HeardStrum strum)
    {
        _strums++;
        if (strum.Fault == StrumFault.OutOfTune)
            _untuned++;
    }

    /// <summary>Adds what was counted to the learner's history, and from now on each further chord of this
    /// round.</summary>
    public Promise CompleteSong()
    {
        if (!_hasBegun)
            return Promise.Rejected(new InvalidOperationException("Song not begun"));
        _isKept = true;
        return Keep();
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        OnAcceptChord.AddListener(CountChord);
    }

    private Promise Keep()
    {
        var played = CurrentChordDatapoint;
        return CoreModelLocator.CoreModel.CursorChordHistory().SwapAndCommit(history => history.With(played));
    }

    private void CountChord()
    {
        if (!_hasBegun || _trackChordLabel is not { Length: > 0 } chord)
            return;
        Log.Attention("Detected chord " + chord);
        var (targets, repetitions) = _chords[chord];
        _chords[chord] = (targets, repetitions + 1);
        StopTracking();
    }

    private void StopTracking()
    {
        _trackChordLabel = null;
        ClearTargetPitches();
    }
}
