using Modules.Init;
using Orvo.Core.Utility;
using Ostra.Cloud.Firebase;

namespace Tirro.Shell;

/// <summary>Whether the application may call the learner while they do something else.</summary>
public static class LocalNotificationManager
{
    /// <summary>A desktop forbids nobody to do so; only the learner does.</summary>
    public static bool PushNotificationsGranted()
    {
        var service = ServiceManager.GetInstance<FirebaseNotificationService>();
        return service?.PermissionManager.Value is null or PermissionState.Granted;
    }

    public static void CheckAndRequestNotification(bool skipSettings) =>
        ServiceManager.Get<FirebaseNotificationService>().Then(service =>
        {
            if (service.PermissionManager.Value == PermissionState.NotRequested)
                service.PermissionManager.Request();
            else if (service.PermissionManager.Value == PermissionState.Denied && !skipSettings)
                OpenNotificationSettings();
        });

    /// <summary>The system keeps no page for it, so that what would be changed there changes at once.</summary>
    public static void OpenNotificationSettings() =>
        ServiceManager.Get<FirebaseNotificationService>().Then(static service =>
        {
            var isGranted = service.PermissionManager.Value == PermissionState.Granted;
            service.PermissionManager.Answer(isGranted ? PermissionState.Denied : PermissionState.Granted);
        });
}
