namespace Modules.Audio.Strumming;

/// Which beats of a loop click.
public enum MetronomeType
{
    ThreeFour,
    FourFour,
    SixEight,
    DoubleSpeed,
    DoubleLength,
}
