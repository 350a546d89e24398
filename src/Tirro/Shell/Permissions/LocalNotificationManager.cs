using Modules.Init;
using Orvo.Core.Utility;
using Ostra.Cloud.Firebase;

namespace Tirro.Shell;

/// <summary>The permission to show notifications.</summary>
public static class LocalNotificationManager
{
    /// <summary>Whether notifications are allowed. Only the learner can forbid them; a desktop doesn't.</summary>
    public static bool PushNotificationsGranted()
    {
        var service = ServiceManager.GetInstance<FirebaseNotificationService>();
        return service?.PermissionManager.Value is null or PermissionState.Granted;
    }

    /// <summary>Asks for the permission if that never happened.</summary>
    public static void CheckAndRequestNotification(bool skipSettings) =>
        ServiceManager.Get<FirebaseNotificationService>().Then(service =>
        {
            if (service.PermissionManager.Value == PermissionState.NotRequested)
                service.PermissionManager.Request();
            else if (service.PermissionManager.Value == PermissionState.Denied && !skipSettings)
                OpenNotificationSettings();
        });

    /// <summary>Toggles the permission, since desktops have no settings page for it.</summary>
    public static void OpenNotificationSettings() =>
        ServiceManager.Get<FirebaseNotificationService>().Then(static service =>
        {
            var isGranted = service.PermissionManager.Value == PermissionState.Granted;
            service.PermissionManager.Answer(isGranted ? PermissionState.Denied : PermissionState.Granted);
        });
}
