namespace Modules.Audio.Tuner;

/// <summary>Gives the notes of the strings that are being tuned. Strings are in the order of the instrument's
/// definition. It has nothing to do with chords.</summary>
public static class ChordService
{
    public static int StringCount => TunerInstrumentDefinition.StringCount;

    public static int PitchForFretOnString(int stringIndex, int fret) =>
        TunerInstrumentDefinition.StringPitch[stringIndex] + fret;

    /// <summary>The note of an open string, by the tuner's index, which counts from the other end.</summary>
    public static int PitchForTunerString(int index) => PitchForFretOnString(StringCount - 1 - index, 0);

    /// <summary>Not used today.</summary>
    public static string StringToLabel(int stringIndex)
    {
        Contract.Precondition(stringIndex < StringCount, $"There is no string {stringIndex}.");
        return stringIndex < 0 ? "None" : TunerInstrumentDefinition.StringLabel[stringIndex];
    }
}
