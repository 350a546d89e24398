using Backend;
using Modules.Init;
using Tirro.Shell;
using Tirro.Streak;

namespace Tirro.Settings;

/// <summary>Deletes the learner's data on this device. An account with a password stays in the cloud; any other is
/// deleted, since it couldn't be opened again.</summary>
public static class ResetData
{
    private const int SignOutPollMilliseconds = 100;

    /// <summary>The text of the button that deletes the data, by which the answer is recognised.</summary>
    private const string DeleteButtonText = "Delete Data and Quit";

    /// <summary>Asks for confirmation, deletes the data and quits. The popup's main button keeps the data, so that
    /// pressing Enter twice is harmless.</summary>
    public static async Task ResetUserData()
    {
        var popups = await PopupManagerHelper.Service;
        var cloud = await ServiceManager.Get<Cloud>();
        var accounts = cloud.Accounts;
        var answer = await popups.ShowDefaultTemplatePopup(
            "Delete All Data?", Describe(accounts.CurrentUser is { HasPassword: true }, cloud.IsConnected),
            ["Keep my data", DeleteButtonText]);
        if (answer.buttonTitle != DeleteButtonText)
            return;
        var stage = Stage.Running;
        var user = accounts.CurrentUser;
        var keepsAccount = user is { HasPassword: true };
        TirroLogic.Instance?.Sync.DeleteGuestProgress(keepsAccount);
        // This can take long. After the sign-out it would be too late, since a new account is created soon after that.
        await cloud.DeleteTracesAsync(user?.Uid, keepsAccount);
        // Without a network, the cloud is updated later.
        await (user is { HasPassword: false } ? accounts.DeleteAndSignOutAsync() : accounts.SignOutAsync());
        // Other learners' progress that hasn't reached their accounts yet is not this learner's to delete.
        stage.Preferences.DeleteAll(GuestProgress.PreferenceKey);
        await ReminderScheduler.Unschedule(stage.Host);
        (await ServiceManager.Get<AuthenticatedDevice>()).DeleteIdentity();
        while (accounts.CurrentUser is not null)
            await Task.Delay(TimeSpan.FromMilliseconds(SignOutPollMilliseconds), stage.Clock.Provider);
        DeleteCaches(stage.Host.Folders.Cache);
        Log.Message("Quitting...");
        stage.Quit();
    }

    private static string Describe(bool hasAccount, bool isConnected) => (hasAccount, isConnected) switch
    {
        (true, true) => "Tirro logs you out, forgets its settings and closes. Your account keeps your songs, stars " +
            "and streak. To delete those too, delete your account first.",
        (true, false) => "Tirro logs you out, forgets its settings and closes. Your account keeps your songs, stars " +
            "and streak, but gets the latest only when Tirro is next open with a network.",
        (false, true) => "Would you like to remove all your data and close the app?",
        (false, false) => "Would you like to remove all your data and close the app? Without a network, the server " +
            "keeps its copy until Tirro is next open with one.",
    };

    /// <summary>Deletes the caches, whose file names show which songs and lessons were opened.</summary>
    private static void DeleteCaches(string folder)
    {
        try
        {
            FileRetry.DeleteFolder(folder);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Data] Copies of songs and lessons stay: " + error.Message);
        }
    }
}
