using Modules.Init;
using Tirro.UI;

namespace Tirro.Shell;

/// Which version this is, and the code by which support knows the learner.
internal static class AboutPopup
{
    public static void Show() => ServiceManager.Get<IAuthenticatedUser>().Then(static user =>
    {
        var title = $"Tirro {Stage.Running.Host.Program.Version}";
        if (user.Value is { CommonUserId.Length: > 0 } learner)
            CopyPopup.Show(
                title, $"When you write to us, this code tells us who you are:\n{learner.CommonUserId}", "Copy my code",
                learner.CommonUserId);
        else
            MessagePopup.Show(title, "Nobody is signed in yet.", "Close");
    });
}
