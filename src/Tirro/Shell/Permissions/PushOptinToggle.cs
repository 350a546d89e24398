using Modules.Init;
using Orvo.UI.Visual;
using Ostra.Cloud.Firebase;

namespace Tirro.Shell;

/// <summary>The switch for notifications. On a page of the onboarding it is always on, to show what the learner is
/// about to agree to.</summary>
public sealed class PushOptinToggle : LifecycleBehaviour
{
    public ToggleButton? OptInToggle { get; set; }

    public TextLabel? ToggleText { get; set; }

    public string OnText { get; set; } = "";

    public string OffText { get; set; } = "";

    /// <summary>Whether the switch is on a page of the onboarding.</summary>
    public bool IsOnboardingToggle { get; set; }

    /// <summary>Changes the permission. Called when the learner has used the switch.</summary>
    public void TogglePermissionChange()
    {
        if (LocalNotificationManager.PushNotificationsGranted())
            LocalNotificationManager.OpenNotificationSettings();
        else
            LocalNotificationManager.CheckAndRequestNotification(skipSettings: false);
    }

    /// <summary>Shows the current permission.</summary>
    public void SetToggle()
    {
        var isOn = LocalNotificationManager.PushNotificationsGranted();
        OptInToggle?.SetStateWithoutInvoke(isOn, animated: false);
        ToggleText?.Text = isOn ? OnText : OffText;
    }

    protected override void StartStep()
    {
        if (IsOnboardingToggle)
        {
            OptInToggle?.SetStateWithoutInvoke(true, animated: false);
        }
        else
        {
            ServiceManager.Get<FirebaseNotificationService>().Then(
                service => SubscribeUntilDestroy(service.PermissionManager, _ => SetToggle()));
        }
    }
}
