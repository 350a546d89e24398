using Modules.Init;
using Tirro.UI;

namespace Tirro;

/// <summary>Ends the application after something that it can't go on from, once the learner has read what it
/// was.</summary>
public static class QuitApplicationBehaviour
{
    /// <summary>The next start may begin with somebody new.</summary>
    public static async Task QuitApplication(bool createNewDeviceToken)
    {
        if (createNewDeviceToken)
            (await ServiceManager.Get<AuthenticatedDevice>()).DeleteIdentity();
        ShowPopup("Your account is gone", "Tirro closes now. When you open it again, it begins anew.");
    }

    public static void OnCredentialsLinked() => ShowPopup(
        "Your account is connected", "Tirro closes now. When you open it again, your songs and stars are there.");

    private static void ShowPopup(string title, string body) =>
        ModalPopup.Show(PopupFrame.Medal("user"), title, body, "Close Tirro").Then(static _ => Stage.Running.Quit());
}
