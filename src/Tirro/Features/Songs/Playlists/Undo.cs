using Tirro.UI;

namespace Tirro.Browser;

/// Tells what was just taken away, and brings it back.
internal static class Undo
{
    /// Long enough to read, to be startled, and to press.
    private const float Seconds = 6;

    public static void Offer(string done, string icon, Action undo) => ToastManager.Show(
        done, Looks.Icon(icon), position: ToastPosition.Bottom, duration: Seconds, action: new("Undo", undo));
}
