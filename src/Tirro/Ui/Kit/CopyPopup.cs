using Orvo.UI;

namespace Tirro.UI;

/// Tells something that the learner may want to paste elsewhere.
internal static class CopyPopup
{
    public static void Show(string title, string body, string button, string text) =>
        MessagePopup.Show(title, body, button, "Close").Then(answer =>
        {
            if (answer.index != 0)
                return;
            Stage.Running.Host.Clipboard = text;
            ToastManager.Show("Copied", position: ToastPosition.Bottom);
        });
}
