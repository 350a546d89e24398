using Backend;
using Modules.Init;
using Orvo.UI.Visual;
using Tirro.Shell;
using Tirro.Streak;
using Tirro.UI;

namespace Tirro.Settings;

/// <summary>Builds the settings for notifications, reminders and news.</summary>
internal static class ReminderCard
{
    public static SceneObject Build()
    {
        var newsRow = BuildNewsSwitch();
        newsRow.Active = false;
        UILoginStateControl visibility = new() { Target = newsRow, VisibleWhenLoggedIn = true };
        ShowNewsWithServer(visibility).LogErrors();
        return Rows.Card("Reminders", BuildNotificationSwitch(), RemindersRow.Build(), newsRow).With(visibility);
    }

    /// <summary>Shows the setting for news only with a cloud server. Without one, nobody could send any.</summary>
    private static async Task ShowNewsWithServer(UILoginStateControl visibility)
    {
        if ((await ServiceManager.Get<Cloud>()).IsServer)
            visibility.Observable = await ServiceManager.Get<IAuthenticatedUser>();
    }

    private static SceneObject BuildNotificationSwitch()
    {
        PushOptinToggle push = new();
        var row = Rows.Switch(
            "bell", "Notifications", LocalNotificationManager.PushNotificationsGranted,
            _ => push.TogglePermissionChange());
        push.OptInToggle = row.GetBelow<ToggleButton>();
        return row.With(push);
    }

    /// <summary>Builds the switch for news by email, for learners with an email address.</summary>
    internal static SceneObject BuildNewsSwitch()
    {
        EmailOptinToggle optIn = new() { AnalyticsUrl = "Settings" };
        var row = Rows.Switch("mail", "News by email", null, _ => optIn.MarketingOptInToggle());
        optIn.OptInToggle = row.GetBelow<ToggleButton>();
        return row.With(optIn);
    }
}
