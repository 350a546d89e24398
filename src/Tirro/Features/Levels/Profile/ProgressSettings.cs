/*
 * Fills a sheet with the two progress switches, a link that explains levels and, in development
 * builds, buttons for testing tools. Build gets the sheet itself, so that its rows can dismiss it.
 */
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The settings that show or hide the learner's progress outside the profile.</summary>
internal static class ProgressSettings
{
    public static void Show(Action explain) => SheetFrame.Show("Progress settings", sheet => Build(sheet, explain));

    private static IEnumerable<SceneObject> Build(Dismissible sheet, Action explain)
    {
        // Each switch brings two objects that are placed apart: its row goes into the card, and
        // its status line below.
        ProgressTrackerToggle trackers = new();
        MilestonePopupToggle milestones = new();
        return
        [
            Sections.Title("Your progress", "Done", () => sheet.Dismiss()),
            Rows.Card("Progress", trackers.Row, milestones.Row,
                Rows.Link("info", "How levels work", () => GoTo(explain))),
            new("Status")
            {
                new VerticalGroup { ForceExpand = (true, false) }, trackers.Status, milestones.Status,
            },
            .. CompilerDirectives.DEVELOPMENT_BUILD
                ? [Tester("Record an event", ProgressionTester.Show), Tester("Test levels", ProgressionMetaDebug.Show),
                    Tester("Test a day", DailyPracticeDebugPopup.Show)]
                : Array.Empty<SceneObject>(),
        ];

        SceneObject Tester(string name, Action show) =>
            Buttons.Tertiary(name, () => GoTo(show), Anchored.Middle(200, Buttons.CardHeight));

        void GoTo(Action next)
        {
            // The sheet goes first, so that it doesn't cover what opens next, such as the tutorial
            // on the page.
            sheet.Dismiss();
            next();
        }
    }
}
