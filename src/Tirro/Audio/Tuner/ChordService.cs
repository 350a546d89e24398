namespace Modules.Audio.Tuner;

/// <summary>Gives the notes of the strings that are being tuned, in the order of
/// <see cref="TunerInstrumentDefinition"/>.</summary>
public static class ChordService
{
    public static int StringCount => TunerInstrumentDefinition.StringCount;

    public static int PitchForFretOnString(int stringIndex, int fret) =>
        TunerInstrumentDefinition.StringPitch[stringIndex] + fret;

    /// <summary>The note of an open string by the tuner's index, which begins with the last string of the
    /// definition.</summary>
    public static int PitchForTunerString(int index) => PitchForFretOnString(StringCount - 1 - index, 0);

    /// <summary>The label of a string, or "None" for a negative index.</summary>
    public static string StringToLabel(int stringIndex)
    {
        Contract.Precondition(stringIndex < StringCount, $"There is no string {stringIndex}.");
        return stringIndex < 0 ? "None" : TunerInstrumentDefinition.StringLabel[stringIndex];
    }
}
