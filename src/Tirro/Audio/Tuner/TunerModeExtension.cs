using Tirro.Model;

namespace Modules.Audio.Tuner;

/// <summary>Names the modes of the tuner.</summary>
public static class TunerModeExtension
{
    /// <summary>The tuner mode's name in analytics, which has to stay the same.</summary>
    public static string GetModeString(this TunerMode mode) => mode switch
    {
        TunerMode.Manual => "manual",
        TunerMode.Automatic => "automatic",
        TunerMode.Reference => "reference",
        TunerMode.Chromatic => "chromatic",
        _ => throw new ArgumentOutOfRangeException(nameof(mode), mode, "Unknown mode"),
    };
}
