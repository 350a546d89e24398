namespace Modules.Audio.Strumming;

/// <summary>Which beats of a loop click.</summary>
public enum MetronomeType
{
    ThreeFour,
    FourFour,
    SixEight,
    DoubleSpeed,
    DoubleLength,
}
