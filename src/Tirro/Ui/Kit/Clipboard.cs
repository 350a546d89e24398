using Orvo.UI;

namespace Tirro.UI;

internal static class Clipboard
{
    /// Says so, since nothing else is to be seen of it.
    public static void Copy(string text, string told = "Copied. Paste it wherever you like.")
    {
        Stage.Running.Host.Clipboard = text;
        ToastManager.Show(told, position: ToastPosition.Bottom);
    }
}
