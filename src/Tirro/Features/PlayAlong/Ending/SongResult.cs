using Modules.Audio.Chords;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>What the learner has played of a song. <see cref="SongVerdict"/> says what it is worth.</summary>
/// <param name="Stars">The learner's own rating, from 1 to 3; 0 without one.</param>
/// <param name="HeardChords">How often each chord was heard; null if the microphone couldn't hear.</param>
internal sealed record SongResult(int Stars, ChordHistoryDatapoint? HeardChords)
{
    /// <summary>The share of the song that was played, from 0 to 1. Repeated measures count once.</summary>
    public float PlayedShare { get; init; } = 1;

    /// <summary>Whether enough of the song was played to count.</summary>
    public bool IsCounted { get; init; } = true;

    /// <summary>Whether the learner has certainly played.</summary>
    public bool HasHeardLearner { get; init; }

    /// <summary>Why right chords may be missing.</summary>
    public HearingGap Gap { get; init; }

    /// <summary>What was wrong with more than half of the strums; null if nothing stands out.</summary>
    public StrumResult? MainFault { get; init; }
}
