using Modules.Init;
using Orvo.UI;
using Tirro.UI;

namespace Tirro.Shell;

/// Which version this is, and the code by which support knows the learner.
public static class AboutPopup
{
    private const string Copy = "Copy my code";

    public static void Show() => ServiceManager.Get<IAuthenticatedUser>().Then(static user =>
    {
        var host = Stage.Running.Host;
        var code = user.Value?.CommonUserId ?? "";
        var hasCode = code.Length > 0;
        MessagePopup.Show(
            $"Tirro {host.Program.Version}",
            hasCode ? $"When you write to us, this code tells us who you are:\n{code}" : "Nobody is signed in yet.",
            hasCode ? [Copy, "Close"] : ["Close"]).Then(answer =>
        {
            if (answer.buttonTitle != Copy)
                return;
            host.Clipboard = code;
            ToastManager.Show("Copied", position: ToastPosition.Bottom);
        });
    });
}
