namespace Modules.Audio.Tuner;

/// <summary>The notes of the instrument that is being tuned. Strings are counted as its definition lists
/// them.</summary>
public static class ChordService
{
    public static int StringCount => TunerInstrumentDefinition.StringCount;

    public static int PitchForFretOnString(int stringIndex, int fret) =>
        TunerInstrumentDefinition.StringPitch[stringIndex] + fret;

    /// <summary>The tuner counts its strings from the other end.</summary>
    public static int PitchForTunerString(int index) => PitchForFretOnString(StringCount - 1 - index, 0);

    public static string StringToLabel(int stringIndex)
    {
        Contract.Precondition(stringIndex < StringCount, $"There is no string {stringIndex}.");
        return stringIndex < 0 ? "None" : TunerInstrumentDefinition.StringLabel[stringIndex];
    }
}
