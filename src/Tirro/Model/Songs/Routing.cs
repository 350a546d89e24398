namespace Modules.Audio;

/// <summary>The kind of device that plays the sound.</summary>
public enum Routing
{
    Speaker,
    Headphones,
    Bluetooth,
    Other,

    /// <summary>The same as <see cref="Speaker"/>.</summary>
    Speakers = Speaker,
}
