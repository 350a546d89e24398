namespace Tirro.Model;

/// <summary>What accompanies a strum practice.</summary>
public enum StrumSoundType
{
    Metronome,
    ExampleUke,
    BackingTrack,
    None,
}
