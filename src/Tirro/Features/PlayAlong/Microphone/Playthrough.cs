using Modules.Audio.Chords;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>The chords of a song that were due, and what was heard of them. It survives when the learner leaves the
/// song for another page.</summary>
public sealed class Playthrough(string songId, DateTime startTime)
{
    /// <summary>With fewer strums, nothing is concluded about the whole song.</summary>
    private const int MinStrums = 4;

    /// <summary>The minimum share of strums among other sounds for a loud room. In a quiet one it is below 0.02, and
    /// beside a loud band at least 0.08 if the chords are right.</summary>
    private const float MinNoisyShare = 0.1f;

    /// <summary>The share of chords that couldn't be heard from which on the learner is told. The first chord often
    /// can't, while it isn't known yet how the song sounds in the room.</summary>
    private const float MinGapShare = 0.1f;

    /// <summary>One string is out of tune, but it isn't known which.</summary>
    private static readonly StrumResult AnyStringOutOfTune = new(StrumFault.StringOutOfTune);

    /// <summary>The chords that were due, in order. The last one is the current one. If the learner has jumped back,
    /// some are there several times.</summary>
    private readonly List<DueChord> _tries = [];

    /// <summary>Whether the current chord was removed, and the next one hasn't begun yet.</summary>
    private bool _isChordWithdrawn;

    /// <summary>Whether this is saved to the learner's history at every chord. That begins once the song counts as
    /// played.</summary>
    public bool IsAutosaved { get; set; }

    /// <summary>Whether any chord was due while the microphone could hear.</summary>
    public bool HasJudgedChords =>
        _tries.Exists(static chord => chord.Outcome is not (ChordOutcome.Excused or ChordOutcome.Unhearable));

    /// <summary>Whether any strum was heard, right or wrong.</summary>
    public bool HasHeardAnything =>
        _tries.Exists(static chord => chord.Strums.Count > 0 || chord.Outcome == ChordOutcome.Heard);

    /// <summary>Whether the current chord was heard.</summary>
    public bool IsChordHeard => !_isChordWithdrawn && _tries is [.., { Outcome: ChordOutcome.Heard }];

    /// <summary>Whether the learner has certainly played. What counts as noise may be the song itself.</summary>
    public bool HasHeardLearner =>
        _tries.Sum(static chord => chord.Strums.Count(static strum => strum.Fault != StrumFault.Noise)) >= MinStrums;

    /// <summary>What was wrong with more than half of the strums; null if nothing stands out.</summary>
    public StrumResult? MainFault
    {
        get
        {
            var strums = Strums;
            if (strums.Length < MinStrums)
                return null;
            var half = strums.Length / 2f;
            var untuned = strums.Where(static strum => strum.IsOutOfTune).ToArray();
            if (untuned.Length > half)
            {
                // A string out of tune can also be heard on another string, so two different ones mean that the ukulele
                // is out of tune.
                return untuned.Where(static strum => strum != AnyStringOutOfTune).Distinct().ToArray()
                    is [var only] ? only : new(StrumFault.OutOfTune);
            }

            var (fault, times) = strums.CountBy(static strum => strum).MaxBy(static strum => strum.Value);
            return times > half && fault.Fault is not (StrumFault.None or StrumFault.Other) ? fault : null;
        }
    }

    /// <summary>Why chords may be missing in the result, although they were right.</summary>
    public HearingGap Gap
    {
        get
        {
            var chords = Chords;
            if (chords.Count(static chord => chord.Outcome == ChordOutcome.Unhearable) > MinGapShare * chords.Length)
                return HearingGap.Microphone;
            var strums = Strums;
            if (IsMostlyWrong(chords, strums))
                return HearingGap.None;
            if (chords.Count(static chord => chord.IsDrowned) > MinGapShare * chords.Length)
                return HearingGap.Song;
            return strums.Length >= MinStrums && strums.Count(IsNoise) >= MinNoisyShare * strums.Length
                ? HearingGap.Noise : HearingGap.None;
        }
    }

    /// <summary>Whether the song has drowned the two chords before the current one, so that it should be turned
    /// down.</summary>
    public bool IsSongTooLoud => _tries is [.., { IsDrowned: true }, { IsDrowned: true }, _];

    /// <summary>The chords that were due, each once. Of several tries the best one counts, and of equal ones the last,
    /// so that learners can repeat a part until it is right.</summary>
    private DueChord[] Chords =>
    [
        .. _tries.GroupBy(static chord => chord.Position ?? (object)chord)
            .Select(static tries => tries.OrderBy(static chord => chord.Outcome).Last()),
    ];

    /// <summary>The strums at <see cref="Chords"/>.</summary>
    private StrumResult[] Strums => [.. Chords.SelectMany(static chord => chord.Strums)];

    /// <summary>The result for the learner's history. Chords that couldn't be heard are left out.</summary>
    public ChordHistoryDatapoint Datapoint
    {
        get
        {
            var chords = Chords.Where(static chord => chord.IsCounted).GroupBy(
                static chord => chord.Name, static chord => chord.Outcome == ChordOutcome.Heard ? 1 : 0).ToArray();
            return new()
            {
                songId = songId, timeStamp = startTime, labels = [.. chords.Select(static chord => chord.Key)],
                repetitions = [.. chords.Select(static chord => chord.Sum())],
                totalChords = [.. chords.Select(static chord => chord.Count())],
                percentages = [.. chords.Select(static chord => (float)chord.Average())],
            };
        }
    }

    /// <summary>Removes the current chord unless it was heard, since the song jumps away from it.</summary>
    public void WithdrawChord()
    {
        if (_isChordWithdrawn || _tries is not [.., { Outcome: not ChordOutcome.Heard }])
            return;
        _tries.RemoveAt(_tries.Count - 1);
        _isChordWithdrawn = true;
    }

    /// <summary>Adds a chord that has begun.</summary>
    /// <param name="chord">The name of the chord.</param>
    /// <param name="position">Where it begins in the song. The current chord isn't added again when the song has jumped
    /// within it, or when the learner comes back from another page.</param>
    public void Expect(string chord, float? position)
    {
        var isCurrent = !_isChordWithdrawn && position is not null && _tries.LastOrDefault()?.Position == position;
        _isChordWithdrawn = false;
        if (!isCurrent)
            _tries.Add(new(chord, position, Stage.Running.Clock.UnscaledTime));
    }

    /// <summary>Leaves the current chord out unless it will be heard, since there is too little time to play
    /// it.</summary>
    public void ExcuseChord()
    {
        if (!_isChordWithdrawn && _tries is [.., { Outcome: ChordOutcome.Unheard } chord])
            chord.Outcome = ChordOutcome.Excused;
    }

    /// <summary>Counts the current chord as heard.</summary>
    public void CountChord()
    {
        if (_tries.Count > 0 && !_isChordWithdrawn)
            _tries[^1].Outcome = ChordOutcome.Heard;
    }

    /// <summary>Counts the time in which the current chord can be heard. A chord that is drowned for longer doesn't
    /// count as missed, unless a wrong strum was heard.</summary>
    /// <param name="seconds">The time since the last call.</param>
    /// <param name="isDrowned">Whether the song is too loud to hear the learner.</param>
    public void CountTime(double seconds, bool isDrowned)
    {
        if (!_isChordWithdrawn && _tries is [.., var chord])
            chord.HearableSeconds += isDrowned ? -seconds : seconds;
    }

    /// <summary>Excuses the chords that were due while the microphone couldn't hear, so that they don't count as
    /// missed.</summary>
    /// <param name="lastSignalTime">When the microphone heard last, in the stage's unscaled time.</param>
    public void IgnoreMissedSince(double lastSignalTime)
    {
        for (var i = _tries.Count - 1; i >= 0; i--)
        {
            if (_tries[i].Outcome == ChordOutcome.Unheard)
                _tries[i].Outcome = ChordOutcome.Unhearable;
            // All chords before this one ended while the microphone still heard.
            if (_tries[i].Since <= lastSignalTime)
                return;
        }
    }

    /// <summary>Counts a strum by what was wrong with it.</summary>
    public void CountStrum(StrumResult strum)
    {
        // Faults that lead to the same advice are counted together.
        if (!_isChordWithdrawn && _tries is [.., var chord])
            chord.Strums.Add(new(strum.Traits.SameAdviceFault, strum.Traits.NamesString ? strum.StringNote : 0));
    }

    private static bool IsNoise(StrumResult strum) => strum.Fault == StrumFault.Noise;

    private static bool IsWrong(StrumResult strum) => strum.Fault is not (StrumFault.None or StrumFault.Noise);

    /// <summary>Whether most of what was heard was wrong. The chords need practice then, even if it was loud.</summary>
    private static bool IsMostlyWrong(DueChord[] chords, StrumResult[] strums)
    {
        var counted = chords.Where(static chord => chord.IsCounted).ToArray();
        return strums.Length >= MinStrums
            && counted.Count(static chord => chord.Outcome == ChordOutcome.Heard) < counted.Length / 2f
            && strums.Count(IsWrong) > strums.Count(IsNoise);
    }

    /// <param name="Name">The name of the chord.</param>
    /// <param name="Position">Where it begins in the song, in measures, if that is known.</param>
    /// <param name="Since">When the chord began, in the stage's unscaled time.</param>
    private sealed record DueChord(string Name, float? Position, double Since)
    {
        public ChordOutcome Outcome { get; set; } = ChordOutcome.Unheard;

        /// <summary>What was heard of the strums. Faults that lead to the same advice are equal.</summary>
        public List<StrumResult> Strums { get; } = [];

        /// <summary>The time in which the learner could be heard, minus that in which the song was too loud.</summary>
        public double HearableSeconds { get; set; }

        /// <summary>Whether it may have been played, but was drowned by the song.</summary>
        public bool IsDrowned => Outcome == ChordOutcome.Unheard && HearableSeconds < 0 && !Strums.Exists(IsWrong);

        public bool IsCounted => Outcome == ChordOutcome.Heard || (Outcome == ChordOutcome.Unheard && !IsDrowned);
    }

    /// <summary>Whether a chord was heard. The best outcome comes last.</summary>
    private enum ChordOutcome
    {
        /// <summary>The learner had too little time to play the chord.</summary>
        Excused,

        /// <summary>The microphone couldn't hear then.</summary>
        Unhearable,
        Unheard,
        Heard,
    }
}
