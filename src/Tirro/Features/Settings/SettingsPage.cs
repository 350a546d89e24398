/*
 * Declares the settings page and puts together its cards. Entry hands Build to the page system;
 * Build stacks the captions and cards in one column and gets most rows from other classes. The
 * private builders add the rows that need wiring here: the tuning, the headphones switch and the
 * "More" card, whose log-out row depends on the login state.
 */
using Modules.Audio;
using Modules.Init;
using Orvo.UI.Visual;
using Tirro.Accounts;
using Tirro.Practice;
using Tirro.Shell;
using Tirro.Tuner;
using Tirro.UI;
using Tirro.VideoLessons;

namespace Tirro.Settings;

/// <summary>The page with the settings for the ukulele, listening, reminders and the account.</summary>
internal static class SettingsPage
{
    public static PageEntry Entry { get; } = new("settings", "Settings", Build) { MenuIcon = "settings" };

    private static SceneObject Build() => new("Settings")
    {
        RectNode.Fill(), PageFrame.Background(), PageFrame.TitleBar("Settings", RouterSingleton.GoBack),
        PageFrame.Column(PageFrame.TitleHeight, 24, 8,
            AccountCard.BuildLink(),
            Sections.Caption("Ukulele"),
            Rows.Card("Ukulele", BuildTuningRow(), ChordLibrarySettings.BuildLeftHandedSwitch(),
                ChordButtons.BuildExtendedChordsSwitch(UserProps.Observe(UserProps.PrefersExtendedChords))),
            Sections.Caption("Listening"), Rows.Card("Listening", MicrophoneRow.Build(), BuildHeadphonesSwitch()),
            Sections.Caption("Reminders"), ReminderCard.Build(),
            Sections.Caption("More"), BuildMoreCard()),
    };

    private static SceneObject BuildMoreCard()
    {
        // Kept in a variable because the row is both a child of the card and the target whose
        // visibility follows the login state.
        var logOutRow = Rows.Link("log-out", "Log out", AccountConfirmations.AskToLogOut);
        UILoginStateControl visibility = new() { Target = logOutRow, VisibleWhenLoggedIn = true };
        // The user service may arrive after the card is built, so the card doesn't wait for it;
        // the control gets its user once the service is there.
        ServiceManager.Get<IAuthenticatedUser>().Then(user => visibility.Observable = user);
        return Rows.Card("More",
            Rows.Link("help", "Help and feedback", TirroLogic.OnFeedback),
            Rows.Link("info", "About Tirro", AboutPopup.Show, Rows.Value(Stage.Running.Host.Program.Version)),
            Rows.Link("trash", "Delete all my data", static () => ResetData.ResetUserData().LogErrors()),
            logOutRow).With(visibility);
    }

    private static SceneObject BuildTuningRow()
    {
        // Row and TunePageCurrentTuning share this label, so the tuning's text appears at the end
        // of the row without the row knowing about tunings.
        var value = Rows.Value();
        return Rows.Link("ukulele", "Tuning", OpenTunings, value).With(new TunePageCurrentTuning
        {
            Mesh = value, Detail = static tuning => " " + TuningChip.StringsOf(tuning),
        });
    }

    private static void OpenTunings() => RouterSingleton.PushUrl(TuningSettingsPage.PageUrl);

    /// <summary>
    /// The switch reads and writes AudioRouting through the two delegates, so no copy of the state
    /// is kept here.
    /// </summary>
    private static SceneObject BuildHeadphonesSwitch() => Rows.Switch(
        "headphones", "I am wearing headphones", static () => AudioRouting.IsWearingHeadphones,
        static on => AudioRouting.IsWearingHeadphones = on);
}
