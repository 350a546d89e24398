namespace Modules.Audio.Tuner;

public static class TunerModeExtension
{
    /// <summary>The name of the mode in analytics.</summary>
    public static string GetModeString(this TunerMode mode) => mode switch
    {
        TunerMode.Manual => "manual",
        TunerMode.Automatic => "automatic",
        TunerMode.Reference => "reference",
        TunerMode.Chromatic => "chromatic",
        _ => throw new ArgumentOutOfRangeException(nameof(mode)),
    };
}
