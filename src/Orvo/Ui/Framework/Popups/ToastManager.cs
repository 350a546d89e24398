using Orvo.AssetManagement;

namespace Orvo.UI;

/// <summary>Shows short messages. A new one replaces the last.</summary>
public sealed class ToastManager : SingletonBehaviour<ToastManager>
{
    private const string AssetName = "toast";
    private const float MinSeconds = 2;
    private const float LettersPerSecond = 12;

    private Toast? _previousToast;
    private int _requestCount;

    /// <summary>The request of the previous toast. Two requests in one frame may load in any order.</summary>
    private int _previousRequest;

    public SceneObject? ToastParent { get; set; }

    /// <param name="duration">How long the toast stays, in seconds; by default as long as it takes to read.</param>
    /// <param name="endsWithPage">Whether the toast disappears when the current page is left.</param>
    public static void Show(
        string message, IconShape? icon = null, Colour? iconColor = null, Colour? backgroundColor = null,
        ToastPosition position = ToastPosition.Top, float? duration = null, bool replacePrevious = true,
        ToastAction? action = null, bool endsWithPage = false)
    {
        if (Instance is not { ToastParent: { } parent } manager)
            return;
        var request = ++manager._requestCount;
        AssetLoader.Instantiate(AssetName, parent).Then(instance =>
        {
            if (instance.Get<Toast>() is not { } toast)
                return;
            if (request < manager._previousRequest)
            {
                instance.Destroy();
                return;
            }

            toast.Show(
                message, icon, iconColor, backgroundColor, position, duration ?? SecondsToRead(message), action);
            if (endsWithPage)
                toast.HideOnPageLeft();
            if (replacePrevious)
                HidePrevious();
            manager._previousToast = toast;
            manager._previousRequest = request;
        });
    }

    public static float SecondsToRead(string message) => Math.Max(MinSeconds, message.Length / LettersPerSecond);

    /// <summary>Hides the current toast, for callers that need its space or know that it no longer applies.</summary>
    public static void HidePrevious()
    {
        if (Instance?._previousToast is { } toast && toast.IsAlive())
            toast.Hide();
    }
}
