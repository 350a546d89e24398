using Modules.Init;
using Orvo.Core.Utility;
using Ostra.Cloud.Firebase;

namespace Tirro.Shell;

/// Whether the application may call the learner while they do something else.
public static class LocalNotificationManager
{
    /// A desktop forbids nobody to do so; only the learner does.
    public static bool PushNotificationsGranted() =>
        ServiceManager.GetInstance<FirebaseNotificationService>()?.PermissionManager.Value is null or PermissionState.Granted;

    public static void CheckAndRequestNotification(bool skipSettings) =>
        ServiceManager.Get<FirebaseNotificationService>().Then(service =>
        {
            if (service.PermissionManager.Value == PermissionState.NotRequested)
                service.PermissionManager.Request();
            else if (service.PermissionManager.Value == PermissionState.Denied && !skipSettings)
                OpenNotificationSettings();
        });

    /// The system keeps no page for it, so that what would be changed there changes at once.
    public static void OpenNotificationSettings() => ServiceManager.Get<FirebaseNotificationService>().Then(static service =>
        service.PermissionManager.Answer(
            service.PermissionManager.Value == PermissionState.Granted ? PermissionState.Denied : PermissionState.Granted));
}
