namespace Tirro.EarTraining;

/// <summary>What the microphone hears: the note and how steady it is, how loud it is, and how far it is from the one
/// that is wanted; below 1 it is right.</summary>
internal readonly record struct DetectedPitch(float Pitch, float StdDev, float Energy, float Error);

/// <summary>A tune, and which of its notes comes next; none below 0.</summary>
internal sealed record MelodySheet(int[] Melody, int CurrentNote, DetectedPitch DetectedPitch);

/// <summary>A note on the staff. It shines, from 0 to 1, when it has been played.</summary>
internal sealed record MelodyNote(int Position, int Pitch, float Highlight);
