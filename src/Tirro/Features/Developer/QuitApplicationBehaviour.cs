using Modules.Init;
using Tirro.UI;

namespace Tirro;

/// <summary>Closes the application after a change to the account with which it can't continue. A popup explains the
/// change first.</summary>
public static class QuitApplicationBehaviour
{
    /// <summary>Closes the application after the account was deleted.</summary>
    /// <param name="createNewDeviceToken">Whether the cloud shall take this device for a new one at the next
    /// start.</param>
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
