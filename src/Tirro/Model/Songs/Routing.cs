namespace Modules.Audio;

/// <summary>Where the sound goes.</summary>
public enum Routing
{
    Speaker,
    Headphones,
    Bluetooth,
    Other,

    /// <summary>The same as <see cref="Speaker"/>.</summary>
    Speakers = Speaker,
}
