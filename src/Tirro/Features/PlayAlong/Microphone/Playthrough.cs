using Tirro.Model;

namespace Modules.Audio.Chords;

/// <summary>What was wanted and heard of a song since it began. Whoever has a look at something else goes on with
/// it.</summary>
public sealed class Playthrough(string songId, DateTime begun)
{
    /// <summary>Strums that tell something about the whole song.</summary>
    private const int MinStrums = 4;

    private static readonly StrumResult AnyStringOutOfTune = new(StrumFault.StringOutOfTune);

    /// <summary>Those that were expected, in their order. The last one is the present one.</summary>
    private readonly List<(string Name, double Since, ChordOutcome Heard)> _chords = [];

    private bool _isSuspended;

    /// <summary>The last chord is no longer the present one.</summary>
    private bool _isChordLeft;
    private readonly Dictionary<StrumResult, int> _strums = [];

    /// <summary>The song counts as played, so nothing of it may get lost however it ends.</summary>
    public bool IsAutosaved { get; set; }

    /// <summary>There were chords to play, and somebody who listened.</summary>
    public bool HasChords => _chords.Exists(static chord => chord.Heard != ChordOutcome.NotListening);

    public bool HasHeardAnything =>
        _strums.Count > 0 || _chords.Exists(static chord => chord.Heard == ChordOutcome.Right);

    /// <summary>The learner has strummed, whatever it was.</summary>
    public bool HasHeardStrums => _strums.Values.Sum() >= MinStrums;

    /// <summary>What keeps most strums from being the chord, if it is mostly one thing.</summary>
    public StrumResult? Reason
    {
        get
        {
            if (!HasHeardStrums)
                return null;
            var half = _strums.Values.Sum() / 2f;
            var untuned = _strums.Where(static strums => strums.Key.IsOutOfTune).ToArray();
            if (untuned.Sum(static strums => strums.Value) > half)
            {
                // Some chords have the note of the string that has moved on another one as well.
                return untuned.Select(static strums => strums.Key)
                    .Where(static key => key != AnyStringOutOfTune).ToArray()
                    is [var only] ? only : new(StrumFault.OutOfTune);
            }

            var (most, times) = _strums.MaxBy(static strums => strums.Value);
            return times > half && most.Fault is not (StrumFault.None or StrumFault.Other) ? most : null;
        }
    }

    public ChordHistoryDatapoint Datapoint
    {
        get
        {
            var chords = _chords.Where(static chord => chord.Heard != ChordOutcome.NotListening)
                .GroupBy(static chord => chord.Name,
                    static chord => chord.Heard == ChordOutcome.Right ? 1 : 0).ToArray();
            return new()
            {
                songId = songId, timeStamp = begun, labels = [.. chords.Select(static chord => chord.Key)],
                repetitions = [.. chords.Select(static chord => chord.Sum())],
                totalChords = [.. chords.Select(static chord => chord.Count())],
                percentages = [.. chords.Select(static chord => (float)chord.Average())],
            };
        }
    }

    /// <summary>The song stops within the present chord, which is no other when the learner comes back.</summary>
    public void Leave() => _isSuspended = true;

    /// <summary>The song jumps back before the present chord is over. It comes once more, so it wasn't
    /// missed.</summary>
    public void LeaveChord()
    {
        if (!_isChordLeft && _chords is [.., { Heard: ChordOutcome.Nothing }])
            _chords.RemoveAt(_chords.Count - 1);
        _isChordLeft = true;
    }

    public void Expect(string? chord)
    {
        _isChordLeft = false;
        var isSame = _isSuspended && _chords is [.., var present] && chord == present.Name;
        _isSuspended = false;
        if (!isSame && chord is not null)
            _chords.Add((chord, Stage.Running.Clock.UnscaledTime, ChordOutcome.Nothing));
    }

    /// <summary>The present chord, which counts once.</summary>
    public void CountChord()
    {
        if (_chords.Count > 0 && !_isChordLeft)
            _chords[^1] = _chords[^1] with { Heard = ChordOutcome.Right };
    }

    /// <summary>It turns out that since then nobody could have heard a chord. That none was is no fault of the
    /// learner's.</summary>
    public void IgnoreMissedSince(double since)
    {
        for (var i = _chords.Count - 1; i >= 0; i--)
        {
            if (_chords[i].Heard == ChordOutcome.Nothing)
                _chords[i] = _chords[i] with { Heard = ChordOutcome.NotListening };
            // This one was there already.
            if (_chords[i].Since <= since)
                return;
        }
    }

    /// <summary>What the learner has strummed to the song, right or wrong.</summary>
    public void CountStrum(StrumResult strum)
    {
        StrumResult reason = new(strum.Meaning.Advice, strum.Meaning.NamesString ? strum.String : 0);
        _strums[reason] = _strums.GetValueOrDefault(reason) + 1;
    }

    /// <summary>What became of a chord.</summary>
    private enum ChordOutcome
    {
        Nothing,
        Right,

        /// <summary>Nobody can tell.</summary>
        NotListening,
    }
}
