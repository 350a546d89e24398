using Tirro.UI;

namespace Tirro.Shell;

public static class Mail
{
    /// <summary>Opens a mail in the learner's own program, which only has to be sent. A computer says yes before it
    /// knows whether it has such a program, so what matters can be copied, too. False if the learner wants
    /// neither.</summary>
    public static Promise<bool> ShowPopup(
        string title, string words, string address, string subject, string body, string copied) =>
        ModalPopup.Show(PopupFrame.Medal("mail"), title, words, "Open my mail program", "Copy", "Close").Then(answer =>
        {
            if (answer.index is not (0 or 1))
                return false;
            if (answer.index == 1)
                Clipboard.Copy(copied);
            else if (!Open(address, subject, body))
                Clipboard.Copy(copied, "No mail program is set up here. Copied instead.");
            return true;
        });

    private static bool Open(string address, string subject, string body) => Stage.Running.Host.OpenAddress(
        $"mailto:{address}?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}");
}
