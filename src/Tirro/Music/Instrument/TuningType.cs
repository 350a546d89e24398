namespace Modules.Audio.Tuner;

public enum TuningType
{
    Standard,
    LowG,
    D,
    Baritone,
}
