namespace Orvo.Music.Instrument;

/// <summary>The tunings of a ukulele.</summary>
public enum TuningType
{
    /// <summary>G C E A, with a high G.</summary>
    Standard,

    /// <summary>G C E A, with the G an octave lower.</summary>
    LowG,

    /// <summary>A D F♯ B, a whole tone above the standard tuning.</summary>
    D,

    /// <summary>D G B E, for the largest ukulele.</summary>
    Baritone,
}
