using Tirro.UI;

namespace Tirro.Browser;

/// <summary>Tells what was just taken away, and brings it back.</summary>
internal static class Undo
{
    /// <summary>Long enough to read, to be startled, and to press.</summary>
    private const float Seconds = 6;

    public static void ShowToast(string done, string icon, Action undo) => ToastManager.Show(
        done, Theme.Icon(icon), position: ToastPosition.Bottom, duration: Seconds, action: new("Undo", undo));
}
