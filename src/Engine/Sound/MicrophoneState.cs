namespace Engine;

/// <summary>Whether the microphone works, and if not, why.</summary>
public enum MicrophoneState
{
    /// <summary>There is no listener, or the app is paused.</summary>
    Off,

    /// <summary>The user hasn't agreed.</summary>
    Refused,

    /// <summary>There is no microphone.</summary>
    Missing,

    /// <summary>The microphone doesn't open or gives no samples, for example because another program uses it.</summary>
    Busy,

    /// <summary>The microphone gives complete silence, which no room has: it is switched off, or blocked by the
    /// system.</summary>
    Muted,

    Open,
}
