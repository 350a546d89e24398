using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Explains to the learner why nothing can be heard, and what helps.</summary>
public static class SoundProblem
{
    /// <summary>A missing output is only noticed when a sound begins, at most this long after it was started.</summary>
    private const float DetectionSeconds = 0.2f;

    /// <summary>The explanation, or null if there is an output device. It may change whenever <see
    /// cref="Stage.SoundDevicesChanged"/> is raised.</summary>
    public static string? Message =>
        Stage.Running.Host.HasSoundOutput ? null : "No loudspeaker found. Plug in headphones.";

    /// <summary>Shows the explanation as a toast. Called when the learner starts a sound on a page that has no place
    /// for it.</summary>
    public static void Show()
    {
        var state = Stage.GetState<State>();
        if (state.IsWaiting)
            return;
        state.IsWaiting = true;
        CoroutineHost.DelayPromise(DetectionSeconds).Then(() =>
        {
            state.IsWaiting = false;
            if (Message is { } message)
                ShowToast(message);
        });
    }

    private static void ShowToast(string message)
    {
        // In portrait, the lower part of a page has more room. The upper one shows the video or the pattern.
        var isPortrait = LayoutManager.Instance?.Orientation.Value == Orientations.Portrait;
        ErrorToasts.Show(
            message, "volume", isPortrait ? ToastPosition.Bottom : ToastPosition.Top, endsWithPage: true);
    }

    private sealed class State
    {
        public bool IsWaiting { get; set; }
    }
}
