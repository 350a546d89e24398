/*
 * Opens a sheet of test controls that act directly on the running managers of practice and
 * challenge. The rows of the first card call the sessions manager, and those of the second call
 * the challenge manager. What they change is the learner's actual state in these managers, not a
 * copy.
 */
using Tirro.Challenge;
using Tirro.DailyPractice;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>Lets developers complete a day's practice and challenge without playing.</summary>
internal static class DailyPracticeDebugPopup
{
    public static void Show()
    {
        // Both managers have to exist; without either of them no sheet appears.
        if (PracticeSessionsManager.Instance is { } sessions && DailyChallengeManager.Instance is { } challenge)
        {
            SheetFrame.Show("Daily tester", sheet =>
            [
                Sections.Title("Test a day", "Done", () => sheet.Dismiss()),
                Rows.Card("Practice",
                    Rows.Switch("sparkle", "As if on module 13", () => sessions.UseTestPracticeSession,
                        on => sessions.UseTestPracticeSession = on),
                    Rows.Link("clock", "New tasks", sessions.ResetPracticeSession),
                    Rows.Link("check", "Finish all tasks", sessions.CompleteAllDailyTasks),
                    Rows.Link("close", "Take the ticks away", sessions.ResetDailyTaskCompletions),
                    Rows.Link("info", "Log all possible tasks", sessions.LogAllPossibleNodesPerLevel)),
                Rows.Card("Challenge",
                    Rows.Link("target", "New chests", challenge.ForceGenerateNewChallenge),
                    Rows.Link("check", "Fill all chests", () => FillChests(challenge)),
                    Rows.Link("info", "Show the chests", () =>
                    {
                        // The sheet is dismissed before the challenge's own popup is asked for.
                        sheet.Dismiss();
                        challenge.ShowDailyChallengeUpdatePopup();
                    })),
            ]);
        }
    }

    private static void FillChests(DailyChallengeManager challenge)
    {
        // Without a challenge the list is empty and nothing happens. Each chest is given its whole
        // target, whatever it holds: one at 2 of 5 is passed 5.
        foreach (var chest in challenge.GetChallengeObservable()?.Value.Objectives ?? [])
            challenge.ProgressChallenge(chest.Type, chest.TargetValue);
    }
}
