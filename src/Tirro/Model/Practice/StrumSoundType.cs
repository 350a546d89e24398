namespace Tirro.Model;

/// What accompanies a strum practice.
public enum StrumSoundType
{
    Metronome,
    ExampleUke,
    BackingTrack,
    None,
}
