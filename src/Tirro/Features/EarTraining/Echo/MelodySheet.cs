namespace Tirro.EarTraining;

/// <summary>A sound from the microphone: its pitch, its deviation, its energy, and its distance from the expected note,
/// which is right below 1.</summary>
internal readonly record struct DetectedPitch(float Pitch, float StdDev, float Energy, float Error);

/// <summary>A tune, and the index of its next note, or a negative one for none.</summary>
internal sealed record MelodySheet(int[] Melody, int CurrentNote, DetectedPitch DetectedPitch);

/// <summary>A note on the staff, with a highlight from 0 to 1 when it was played.</summary>
internal sealed record MelodyNote(int Position, int Pitch, float Highlight);
