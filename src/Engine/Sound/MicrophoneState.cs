namespace Engine;

/// <summary>Whether those who listen hear anything, and why not.</summary>
public enum MicrophoneState
{
    /// <summary>Nobody listens, or the application is paused.</summary>
    Off,

    /// <summary>The person has not agreed.</summary>
    Refused,

    /// <summary>The machine has none, or not any more.</summary>
    Missing,

    /// <summary>It does not open or gives no sound, as when another program has taken it.</summary>
    Busy,

    /// <summary>It gives complete silence, which no room has: it is switched off, or the system keeps its sound back.
    /// </summary>
    Muted,

    Open,
}
