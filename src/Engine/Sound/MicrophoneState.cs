namespace Engine;

/// Whether those who listen hear anything, and why not.
public enum MicrophoneState
{
    /// Nobody listens, or the application is paused.
    Off,

    /// The person has not agreed.
    Refused,

    /// The machine has none, or not any more.
    Missing,

    /// It does not open or gives no sound, as when another program has taken it.
    Busy,

    Open,
}
