namespace Tirro.UI;

/// <summary>For what the learner may want to paste elsewhere.</summary>
internal static class Clipboard
{
    /// <summary>Tells it first.</summary>
    public static void ShowCopyPopup(string title, string body, string button, string text) =>
        ModalPopup.Show(PopupFrame.Medal("info"), title, body, button, "Close").Then(answer =>
        {
            if (answer.index == 0)
                Copy(text);
        });

    /// <summary>Says so, since nothing else is to be seen of it.</summary>
    public static void Copy(string text, string told = "Copied. Paste it wherever you like.")
    {
        Stage.Running.Host.Clipboard = text;
        ToastManager.Show(told, position: ToastPosition.Bottom);
    }
}
