using Tirro.Model;

namespace Modules.Audio.Chords;

/// <summary>What was wanted and heard of a song since it began. Whoever has a look at something else goes on with
/// it.</summary>
public sealed class HeardRound(string songId, DateTime begun)
{
    /// <summary>Strums that tell something about the whole song.</summary>
    private const int Enough = 4;

    /// <summary>How often each chord was expected, and how often it was heard.</summary>
    private readonly OrderedDictionary<string, (int Targets, int Repetitions)> _chords = [];

    private string? _present;
    private bool _isHeard, _isLeft;
    private int _strums, _untuned;

    /// <summary>The song counts as played, so nothing of it may get lost however it ends.</summary>
    public bool IsKept { get; set; }

    /// <summary>There were chords to play, and somebody who listened.</summary>
    public bool HasChords => _chords.Count > 0;

    /// <summary>The learner has strummed, whatever it was.</summary>
    public bool HasHeardStrums => _strums >= Enough;

    /// <summary>It is the tuning that keeps chords from sounding right.</summary>
    public bool IsOutOfTune => HasHeardStrums && 2 * _untuned > _strums;

    public ChordHistoryDatapoint Datapoint => new()
    {
        songId = songId, timeStamp = begun, labels = [.. _chords.Keys],
        repetitions = [.. _chords.Values.Select(static chord => chord.Repetitions)],
        totalChords = [.. _chords.Values.Select(static chord => chord.Targets)],
        percentages = [.. _chords.Values.Select(static chord => (float)chord.Repetitions / chord.Targets)],
    };

    /// <summary>The song stops within the present chord, which is no other when the learner comes back.</summary>
    public void Leave() => _isLeft = true;

    public void Expect(string? chord)
    {
        var isSame = _isLeft && chord == _present;
        _isLeft = false;
        if (isSame || chord is null)
            return;
        (_present, _isHeard) = (chord, false);
        var (targets, repetitions) = _chords.GetValueOrDefault(chord);
        _chords[chord] = (targets + 1, repetitions);
    }

    /// <summary>The present chord, which counts once.</summary>
    public void CountChord()
    {
        if (_isHeard || _present is null)
            return;
        _isHeard = true;
        var (targets, repetitions) = _chords[_present];
        _chords[_present] = (targets, repetitions + 1);
    }

    /// <summary>What the learner has strummed to the song, right or wrong.</summary>
    public void CountStrum(HeardStrum strum)
    {
        _strums++;
        if (strum.Fault == StrumFault.OutOfTune)
            _untuned++;
    }
}
