namespace Tirro.UI;

/// For what the learner may want to paste elsewhere.
internal static class Clipboard
{
    /// Tells it first.
    public static void Offer(string title, string body, string button, string text) =>
        MessagePopup.Show(title, body, button, "Close").Then(answer =>
        {
            if (answer.index == 0)
                Copy(text);
        });

    /// Says so, since nothing else is to be seen of it.
    public static void Copy(string text, string told = "Copied. Paste it wherever you like.")
    {
        Stage.Running.Host.Clipboard = text;
        ToastManager.Show(told, position: ToastPosition.Bottom);
    }
}
