/*
 * Opens a sheet that records a made-up activity at a past time and shows the streak popups on
 * demand. The fields write into local variables of Show, which SendEvent reads when Record is
 * tapped. TestProgressFakeTimeStamp turns them into an event and hands it to Progression.Progress,
 * while the popup rows record nothing here and just call their StreakManager action.
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.Streak;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>Lets developers record activities in the past, to try out streaks and levels.</summary>
internal static class ProgressionTester
{
    public static void Show()
    {
        var subtype = ProgressionSubtype.AppLaunch;
        int days = 0, hours = 0;
        SheetFrame.Show("Progress tester", sheet =>
        [
            Sections.Title("Record an event", "Done", () => sheet.Dismiss()),
            Fields.Text("Kind, by name or number", SetSubType),
            Fields.Text("Days ago", text => _ = int.TryParse(text, out days), content: FieldContent.Integer),
            Fields.Text("Hours ago", text => _ = int.TryParse(text, out hours), content: FieldContent.Integer),
            Buttons.Primary("Record", SendEvent),
            Rows.Card("Popups",
                BuildPopup(sheet, "flame", "Streak continued", StreakManager.OnStreakContinuedPrefab),
                BuildPopup(sheet, "ukulele", "Welcome back", StreakManager.OnWelcomeBackPrefab),
                BuildPopup(sheet, "target", "First daily goal", StreakManager.OnDailyGoalStarted),
                BuildPopup(sheet, "check", "Daily goal", StreakManager.OnDailyGoalContinued)),
        ]);

        // A text that doesn't parse sets the kind to the enum's zero value, not to the one entered
        // before. The number fields likewise fall back to 0.
        void SetSubType(string text) => _ = Enum.TryParse(text, ignoreCase: true, out subtype);

        void SendEvent() => TestProgressFakeTimeStamp(
            subtype, "test", subtype != ProgressionSubtype.AppLaunch, days, hours);
    }

    /// <summary>
    /// Counts back from the running clock in UTC: 1 day and 2 hours ago give a time 26 hours before
    /// now.
    /// </summary>
    public static void TestProgressFakeTimeStamp(
        ProgressionSubtype subtype, string id, bool streakItem, int daysAgo, int hoursAgo) => Progression.Progress(new()
        {
            id = id, progressionSubtype = subtype, streakItem = streakItem,
            Timestamp = Stage.Running.Clock.UtcNow.UtcDateTime.AddDays(-daysAgo).AddHours(-hoursAgo),
        });

    private static SceneObject BuildPopup(Dismissible sheet, string icon, string name, Action open) =>
        Rows.Link(icon, name, () =>
        {
            sheet.Dismiss();
            open();
        });
}
