/*
 * Lets developers replace, complete, reopen and list daily tasks. The switch fixes both the
 * progress count and the set of learned modules at 13, which shows in the next session that is
 * created, not in the current one. Completing takes the normal path and raises its events, while
 * reopening only changes the session.
 */
using System.Globalization;
using Tirro.Learn;

namespace Tirro.DailyPractice;

// Tools for the page that only developers see.
public sealed partial class PracticeSessionsManager
{
    /// <summary>The number of completed modules while <see cref="UseTestPracticeSession"/> is on.</summary>
    private const int TestProgressValue = 13;

    /// <summary>Whether to choose tasks as if the learner had completed many modules.</summary>
    public bool UseTestPracticeSession { get; set; }

    /// <summary>Creates a new session, and reloads the lessons.</summary>
    public void ResetPracticeSession()
    {
        ActivityDataManager.Instance?.ResetActivityData().LogErrors();
        CreateNewPracticeSession(animateOpen: true);
    }

    public void CompleteAllDailyTasks()
    {
        // Without a task list the loop ends at once, since a comparison with null is false.
        for (var i = 0; i < CurrentPracticeSession.Value.Tasks?.Count; i++)
            CompletePracticeSessionTask(i);
    }

    /// <summary>
    /// Keeps the tasks and the day, so their links still match. With Completed cleared, finishing
    /// the last task raises the session's events again.
    /// </summary>
    public void ResetDailyTaskCompletions() => CurrentPracticeSession.Swap(static session => session with
    {
        Tasks = session.Tasks?.ConvertAll(static task => task with { Completed = false }),
        LastCompletion = default,
        Completed = false,
    });

    /// <summary>Logs the tasks that each module unlocks.</summary>
    public void LogAllPossibleNodesPerLevel()
    {
        if (PracticeSessionTasks?.Tasks is not { Count: > 0 } tasks)
        {
            Log.Error("[PracticeSessions] Cannot log nodes per level: practiceSessionTasks is null or empty");
            return;
        }

        // A module that isn't a number is grouped under -1 instead of stopping the report with an
        // exception.
        var byLevel = tasks.ToLookup(static task =>
            int.TryParse(task.unlockedAt, CultureInfo.InvariantCulture, out var level) ? level : -1);
        List<string> lines = ["===== PracticeSessionTasks available per unlocked module index(3-19) ====="];
        // Includes both ends. Tasks outside this range aren't listed, but count in the total
        // below.
        for (var level = _rules.ModulesToUnlock; level <= _rules.LastLoggedModule; level++)
        {
            lines.Add($"=== Last unlocked module index {level} ({byLevel[level].Count()} tasks) ===");
            if (!byLevel[level].Any())
                lines.Add("No tasks available at this level");
            foreach (var kind in byLevel[level].GroupBy(static task => task.cardType))
            {
                lines.Add($"Card Type: {kind.Key} ({kind.Count()} tasks)");
                lines.AddRange(kind.Select(static task =>
                    $"  - Title: {task.title}, Subtitle: {task.subtitle}, Link: {task.link}"));
            }

            lines.Add("");
        }

        Log.Message(string.Join('\n', [.. lines, $"Total Practice session tasks in database: {tasks.Count}"]));
    }
}
