namespace Tirro.Practice;

/// <summary>How far the learner has come in an exercise with chords.</summary>
/// <param name="Block">Index of the present group of chords.</param>
/// <param name="Chord">Index of the present chord in its group.</param>
/// <param name="Played">Chords that were heard, or that the learner says they played while they can't be heard.</param>
/// <param name="UnheardChords">The latter.</param>
/// <param name="Seconds">Of the minute.</param>
/// <param name="UnheardSeconds">In which the learner could not be heard.</param>
internal sealed record ChordPracticeCheckpoint(
    int Block = 0, int Chord = 0, int Played = 0, int UnheardChords = 0, float Seconds = 0, float UnheardSeconds = 0);
