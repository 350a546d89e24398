namespace Tirro.PlayAlong;

/// <summary>Why chords may be missing in the result of a song, although the learner has played them.</summary>
public enum HearingGap
{
    None,

    /// <summary>Other sounds were as loud as the learner.</summary>
    Noise,

    /// <summary>The song came out of a loudspeaker, and drowned the learner.</summary>
    Song,

    /// <summary>The microphone couldn't hear for a while.</summary>
    Microphone,
}
