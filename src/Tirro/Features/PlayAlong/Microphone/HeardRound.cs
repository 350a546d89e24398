using Tirro.Model;

namespace Modules.Audio.Chords;

/// <summary>What was wanted and heard of a song since it began. Whoever has a look at something else goes on with
/// it.</summary>
public sealed class HeardRound(string songId, DateTime begun)
{
    /// <summary>Strums that tell something about the whole song.</summary>
    private const int Enough = 4;

    private static readonly HeardStrum SomeString = new(StrumFault.StringOutOfTune);

    /// <summary>How often each chord was expected, and how often it was heard.</summary>
    private readonly OrderedDictionary<string, (int Targets, int Repetitions)> _chords = [];

    private string? _present;
    private bool _isHeard, _isLeft;
    private readonly Dictionary<HeardStrum, int> _strums = [];

    /// <summary>The song counts as played, so nothing of it may get lost however it ends.</summary>
    public bool IsKept { get; set; }

    /// <summary>There were chords to play, and somebody who listened.</summary>
    public bool HasChords => _chords.Count > 0;

    public bool HasHeardAnything => _strums.Count > 0 || _chords.Values.Any(static chord => chord.Repetitions > 0);

    /// <summary>The learner has strummed, whatever it was.</summary>
    public bool HasHeardStrums => _strums.Values.Sum() >= Enough;

    /// <summary>What keeps most strums from being the chord, if it is mostly one thing.</summary>
    public HeardStrum? Reason
    {
        get
        {
            if (!HasHeardStrums)
                return null;
            var half = _strums.Values.Sum() / 2f;
            var untuned = _strums.Where(static strums => strums.Key.IsOutOfTune).ToArray();
            if (untuned.Sum(static strums => strums.Value) > half)
                // Some chords have the note of the string that has moved on another one as well.
                return untuned.Select(static strums => strums.Key).Where(static key => key != SomeString).ToArray()
                    is [var only] ? only : new(StrumFault.OutOfTune);
            var (most, times) = _strums.MaxBy(static strums => strums.Value);
            return times > half && most.Fault is not (StrumFault.None or StrumFault.Other) ? most : null;
        }
    }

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
        // From chord to chord the same thing has other names.
        HeardStrum reason = strum.Fault switch
        {
            StrumFault.StringOutOfTune or StrumFault.OtherG => new(strum.Fault, strum.String),
            StrumFault.NoLowG => new(StrumFault.OtherG, strum.String),
            StrumFault.QuietString or StrumFault.TouchedString => new(StrumFault.QuietString, strum.String),
            var fault => new(fault),
        };
        _strums[reason] = _strums.GetValueOrDefault(reason) + 1;
    }
}
