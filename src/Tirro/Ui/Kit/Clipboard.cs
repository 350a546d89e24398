namespace Tirro.UI;

/// <summary>Copies texts to the clipboard.</summary>
internal static class Clipboard
{
    /// <summary>Shows a popup with a button that copies a text.</summary>
    public static void ShowCopyPopup(string title, string body, string button, string text) =>
        ModalPopup.Show(PopupFrame.Medal("info"), title, body, button, "Close").Then(answer =>
        {
            if (answer.index == 0)
                Copy(text);
        });

    /// <summary>Copies a text and shows a message about it.</summary>
    public static void Copy(string text, string confirmation = "Copied. Paste it wherever you like.")
    {
        Stage.Running.Host.Clipboard = text;
        ToastManager.Show(confirmation, position: ToastPosition.Bottom);
    }
}
