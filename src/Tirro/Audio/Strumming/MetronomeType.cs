namespace Modules.Audio.Strumming;

/// <summary>The metronome's clicks in a loop.</summary>
public enum MetronomeType
{
    ThreeFour,
    FourFour,
    SixEight,
    DoubleSpeed,
    DoubleLength,
}
