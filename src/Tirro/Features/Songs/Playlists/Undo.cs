using Tirro.UI;

namespace Tirro.Browser;

/// <summary>Shows a toast about a change, with a button to undo it.</summary>
internal static class Undo
{
    /// <summary>In seconds: long enough to read the message and to react.</summary>
    private const float Seconds = 6;

    public static void ShowToast(string done, string icon, Action undo) => ToastManager.Show(
        done, Theme.Icon(icon), position: ToastPosition.Bottom, duration: Seconds, action: new("Undo", undo));
}
