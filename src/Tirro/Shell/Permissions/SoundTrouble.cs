using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Explains to the learner why nothing can be heard, and what helps.</summary>
public static class SoundTrouble
{
    /// <summary>Null if there is a device. <see cref="Stage.SoundDevicesChanged"/> is raised when this may have
    /// changed.</summary>
    public static string? Message =>
        Stage.Running.Host.HasSoundOutput ? null : "No loudspeaker found. Plug in headphones.";

    /// <summary>For pages without a place for it, when the learner starts a sound there.</summary>
    public static void Show()
    {
        if (Message is { } message)
            ErrorToasts.Show(message, "volume", ToastPosition.Top);
    }
}
