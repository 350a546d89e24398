using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Prepares mails that the learner sends from their own mail program.</summary>
public static class Mail
{
    /// <summary>Offers to open a prepared mail in the learner's mail program, or to copy its text, since the system
    /// can't tell whether there is such a program. False if the learner wants neither.</summary>
    public static Promise<bool> ShowPopup(
        string title, string text, string address, string subject, string body, string copiedText) =>
        ModalPopup.Show(PopupFrame.Medal("mail"), title, text, "Open my mail program", "Copy", "Close").Then(answer =>
        {
            if (answer.index is not (0 or 1))
                return false;
            if (answer.index == 1)
                Clipboard.Copy(copiedText);
            else if (!Open(address, subject, body))
                Clipboard.Copy(copiedText, "No mail program is set up here. Copied instead.");
            return true;
        });

    private static bool Open(string address, string subject, string body) => Stage.Running.Host.OpenUrl(
        $"mailto:{address}?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}");
}
