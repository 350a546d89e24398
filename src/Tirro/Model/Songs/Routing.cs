namespace Modules.Audio;

/// Where the sound goes.
public enum Routing
{
    Speaker,
    Headphones,
    Bluetooth,
    Other,

    /// The same as <see cref="Speaker"/>.
    Speakers = Speaker,
}
