namespace Tirro.Practice;

/// <summary>How far somebody has come in an exercise with chords.</summary>
/// <param name="Block">Groups that are done.</param>
/// <param name="Chord">Chords of the present group that are done.</param>
/// <param name="Played">Chords that were heard, or where nobody can be heard, those that the learner says.</param>
/// <param name="Told">Those of them that only the learner says.</param>
/// <param name="Seconds">Of the minute.</param>
/// <param name="Unheard">Seconds in which the learner could not be heard.</param>
internal sealed record ChordPracticeCheckpoint(
    int Block = 0, int Chord = 0, int Played = 0, int Told = 0, float Seconds = 0, float Unheard = 0);
