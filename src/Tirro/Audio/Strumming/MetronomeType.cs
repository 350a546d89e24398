namespace Modules.Audio.Strumming;

/// <summary>The metronome's clicks in a loop.</summary>
public enum MetronomeType
{
    ThreeFour,
    FourFour,
    SixEight,

    /// <summary>A bar of four beats, with clicks on half beats.</summary>
    DoubleSpeed,

    /// <summary>Two bars of four beats.</summary>
    DoubleLength,
}
