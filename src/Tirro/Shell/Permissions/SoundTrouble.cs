namespace Tirro.Shell;

/// <summary>Why nothing can be heard, and what helps.</summary>
public static class SoundTrouble
{
    /// <summary>Nothing if there is a device. <see cref="Stage.SoundDevicesChanged"/> tells when that is
    /// another.</summary>
    public static string? Message =>
        Stage.Running.Host.HasSoundOutput ? null : "No loudspeaker found. Plug in headphones.";
}
