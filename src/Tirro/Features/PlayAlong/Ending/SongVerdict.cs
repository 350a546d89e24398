using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>What the result of a song is worth: whether the song counts as played, what to say about it, and what to
/// practise.</summary>
internal sealed class SongVerdict
{
    /// <summary>The share of the song after which it can count as played.</summary>
    private const float CompletionThreshold = 0.75f;

    /// <summary>The number of measures that must have been played until then, as a share of the song's. Who jumps to
    /// the end hasn't played it.</summary>
    private const float MinPlayedShare = 0.5f;

    /// <summary>From this share on, the song was played all the way through.</summary>
    private const float MinCompleteShare = 0.9f;

    /// <summary>The share of the song's chords that must have been due for more than "A good start!".</summary>
    private const float MinDueShare = 0.75f;

    /// <summary>The share of the chords that may have counted by chance, while the learner didn't play.</summary>
    private const float MaxChanceShare = 0.2f;

    private static readonly string[] PraiseByStars =
        ["All the way through!", "A good start!", "Lovely playing!", "You nailed it!"];

    private readonly SongResult _result;
    private readonly string _song;
    private readonly IReadOnlyList<string> _chords;
    private readonly int _heard;
    private readonly int _due;

    /// <summary>Why hardly a chord has counted, and what helps; null if nothing stands out.</summary>
    private readonly (string Summary, (string Text, string Url)? Advice)? _failure;

    /// <param name="result">What the learner has played.</param>
    /// <param name="song">The title of the song.</param>
    /// <param name="chords">The song's chords from the first bar to the last, with repetitions.</param>
    public SongVerdict(SongResult result, string song, IReadOnlyList<string> chords)
    {
        _result = result;
        _song = song;
        _chords = chords;
        _heard = result.HeardChords?.repetitions.Sum() ?? 0;
        _due = result.HeardChords?.totalChords.Sum() ?? 0;
        _failure = ChordAdvice.ExplainFailure(result.MainFault, chords.Distinct());
    }

    /// <summary>The headline. It is no higher than what was heard, and low if few of the chords were due.</summary>
    public string Praise
    {
        get
        {
            if (!IsHeard)
                return _result.PlayedShare < MinCompleteShare ? "That's the last bar." : PraiseByStars[0];
            if (_due < MinDueShare * _chords.Count)
                return PraiseByStars[1];
            var rating = _result.Stars > 0 ? _result.Stars : Stars.MaxCount;
            return PraiseByStars[Math.Min(rating, ChordAdvice.StarsFor(_heard, _due))];
        }
    }

    public string Summary
    {
        get
        {
            if (!_result.IsCounted)
                return (IsHeard ? $"{Count}. " : "") + "Play most of the song, and it counts.";
            if (_result.HeardChords is null)
                return _song;
            if (IsHeard)
                return Count + (ChordAdvice.ExplainGap(_result.Gap, _heard == _due) ?? $" in {_song}");
            if (_failure is (var reason, _))
                return reason;
            if (_result.PlayedShare < MinCompleteShare)
                return "Play the song from its start, and see how each chord goes.";
            if (_result.HasHeardLearner)
                return "We heard you strum, but no chord of this song yet. Try it slower.";
            if (_result.Gap == HearingGap.Song)
                return ChordAdvice.DrownedSummary;
            return (_heard > 0 ? "We hardly heard you." : "No chord was heard yet.")
                + " Strum nearer, turn the microphone up, or see in Tune what we hear.";
        }
    }

    /// <summary>What to do next, and the page for that; null if all went well, or the learner wasn't heard.</summary>
    public (string Text, string Url)? Advice => _result switch
    {
        { HeardChords: null } => null,
        _ when _failure is (_, var advice) => advice,
        { HasHeardLearner: true } when _heard == 0 => ChordAdvice.PractiseSlowly(_chords.Distinct()),
        // Chords that were missed because it was loud may have been right.
        { HeardChords: { } played, Gap: not (HearingGap.Noise or HearingGap.Song) } when IsHeard =>
            ChordAdvice.SuggestPractice(played, _chords),
        _ => null,
    };

    /// <summary>Whether there is a reason for confetti: the song was played, and a chord was right if any could be
    /// heard.</summary>
    public bool IsSuccess => _result.IsCounted && (IsHeard || _result.HeardChords is null);

    private string Count => $"{_heard} of {_due} chords right";

    /// <summary>Whether a chord of the learner was right. Without a learner, the song itself may have counted, and with
    /// a fault in most strums a wrong one.</summary>
    private bool IsHeard =>
        _heard > 0 && ((_result.HasHeardLearner && _failure is null) || _heard > MaxChanceShare * _due);

    /// <summary>Returns whether a song counts as played.</summary>
    /// <param name="position">Where it is, from 0 to 1.</param>
    /// <param name="playedShare">The number of measures that were played, as a share of the song's. Who repeats a part
    /// plays these measures again.</param>
    public static bool CountsAsPlayed(float position, float playedShare) =>
        position > CompletionThreshold && playedShare > MinPlayedShare;
}
