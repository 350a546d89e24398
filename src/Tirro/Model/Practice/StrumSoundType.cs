namespace Tirro.Model;

/// <summary>The sound that accompanies strumming practice.</summary>
public enum StrumSoundType
{
    Metronome,
    ExampleUke,
    BackingTrack,
    None,
}
