namespace Modules.Audio.Tuner;

/// <summary>The strings of the instrument that is being tuned, in the order of its definition.</summary>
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
