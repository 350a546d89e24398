namespace Modules.Audio.Tuner;

public enum TunerMode
{
    Manual,
    Automatic,
    Reference,
    Chromatic,
}
