using Modules.Init;
using Ostra.Cloud.Firebase;

namespace Tirro.UI;

/// <summary>Copies the tokens that identify this device in the cloud. They are secret, so the log never contains
/// them.</summary>
public static class FBTokenHelper
{
    /// <summary>Copies the token of this installation.</summary>
    public static async Task SendToken()
    {
        var cloud = await ServiceManager.Get<Backend.Cloud>();
        Log.Message("Installation token: ");
        Clipboard.Copy(cloud.GetInstallationToken());
    }

    /// <summary>Copies the token for push messages, which the device gets with its first connection to the
    /// cloud.</summary>
    public static async Task PrintFcmToken()
    {
        var messages = await ServiceManager.Get<FirebaseNotificationService>();
        if (messages.FcmToken.Value is not { Length: > 0 } token)
        {
            ToastManager.Show("There is no push token yet.", position: ToastPosition.Bottom);
            return;
        }

        Log.Message("FCM token: ");
        Clipboard.Copy(token);
    }
}
