using Backend;
using Modules.Init;
using Orvo.Music.Instrument;
using Ostra.Cloud.Firebase;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Asks the learner to confirm a log-out, and a log-in that would leave progress behind.</summary>
internal static class AccountConfirmations
{
    /// <summary>The answer that adds the progress of a learner without an account to the one that they log in
    /// to.</summary>
    public const string AddProgress = "Log in and add it";

    public static void AskToLogOut() => ServiceManager.Get<Cloud>().Then(static cloud => ModalPopup.ShowOnPage(
        PopupFrame.Medal("log-out"), "Log out?", DescribeLogOut(cloud), "Log out", "Stay")
        .Then(static answer =>
        {
            if (answer.index == 0)
                AuthenticationController.Instance.LogOut();
        }));

    private static string DescribeLogOut(Cloud cloud)
    {
        if (!cloud.IsConnected)
            return "Tirro can't reach its server. Until it does, nobody can log in here, not even you.";
        return Stage.GetState<ProfileWriter>().HasFailures
            ? "Your latest progress can't be saved right now. If you log out, it may be missing from your account."
            : "Your songs, stars and streak stay in your account. Log in, and they are back.";
    }

    /// <summary>Logs in. If the learner has made progress here without an account, they are asked whether it is added
    /// to that one. After a new password on another device this needs no question.</summary>
    public static async Task LogIn(string email, string password)
    {
        var controller = AuthenticationController.Instance;
        var keepsProgress = LostSessionNotice.IsLostAccount(email);
        if (!keepsProgress && controller.Value.CurrentIdentity is not { IsRegistered: true }
            && HasSomethingToLose(CoreModelLocator.CoreModel.Value))
        {
            var answer = await ModalPopup.Show(
                PopupFrame.Medal("user"), "Take this progress along?",
                "You have begun here without an account. What you have done can join the songs and stars in yours. "
                    + "Otherwise it is deleted.",
                AddProgress, "Log in without it");
            if (answer.index < 0)
                return;
            keepsProgress = answer.buttonTitle == AddProgress;
        }

        await controller.LogInAsync(email, password, keepsProgress);
    }

    /// <summary>Whether the learner has any progress, lists or settings of their own.</summary>
    private static bool HasSomethingToLose(TirroModel model) =>
        model.ProgressionData.ProgressionEvents.Any() || model.ProgressionData.SongSelfAssessmentEvents.Any()
        || model.EarTrainingProgress.Progress.Any() || model.EarTrainingProgress.Flashcards.Any()
        || model.MySongs.Favourites.Any() || model.MySongs.Playlists.Any() || model.MySongs.HiddenSongs.Count > 0
        || model.ChordLibraryData.FavouriteChords.Count > 0 || model.ProfileData.IsLeftHanded
        || model.NotificationData.ReminderDays?.Contains(true) == true
        || model.InstrumentDefinitionData.UkuleleTuning != TuningType.Standard;
}
