namespace Tirro.Practice;

/// <summary>The progress in an exercise with chords, saved so that the learner can continue there.</summary>
/// <param name="Block">Index of the current group of chords.</param>
/// <param name="Chord">Index of the current chord in its group.</param>
/// <param name="Played">The number of chords that were heard, or that the learner reported.</param>
/// <param name="FoundAtOnce">The number of questions of the quiz that were answered correctly at the first try.</param>
/// <param name="UnheardChords">How many of these the learner reported, since the microphone couldn't hear.</param>
/// <param name="Seconds">The time that has passed of the minute.</param>
/// <param name="UnheardSeconds">The time in which the microphone couldn't hear.</param>
internal sealed record ChordPracticeCheckpoint(
    int Block = 0, int Chord = 0, int Played = 0, int FoundAtOnce = 0, int UnheardChords = 0, float Seconds = 0,
    float UnheardSeconds = 0);
