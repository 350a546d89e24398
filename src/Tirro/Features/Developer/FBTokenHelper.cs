using Modules.Init;
using Ostra.Cloud.Firebase;

namespace Tirro.UI;

/// <summary>Copies by what the cloud knows this device. The log never holds it.</summary>
public static class FBTokenHelper
{
    public static async Task SendToken()
    {
        var cloud = await ServiceManager.Get<Backend.Cloud>();
        Log.Message("Installation token: ");
        Clipboard.Copy(cloud.GetInstallationToken());
    }

    /// <summary>It comes with the first connection.</summary>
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
