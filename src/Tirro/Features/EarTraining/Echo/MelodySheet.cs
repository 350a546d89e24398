namespace Tirro.EarTraining;

/// <summary>A sound from the microphone: its pitch as a MIDI number, its deviation in semitones, its energy, and its
/// distance from the expected note. The distance is relative to the tolerance, so it is below 1 for the right
/// note.</summary>
internal readonly record struct DetectedPitch(float Pitch, float StdDev, float Energy, float Error);

/// <summary>A tune, and the index of the note that the learner has to play next. The index is negative if none is
/// expected.</summary>
internal sealed record MelodySheet(int[] Melody, int CurrentNote, DetectedPitch DetectedPitch);

/// <summary>A note on the staff: its index in the tune, its MIDI number, and how strongly it is highlighted as played,
/// from 0 to 1.</summary>
internal sealed record MelodyNote(int Position, int Pitch, float Highlight);
