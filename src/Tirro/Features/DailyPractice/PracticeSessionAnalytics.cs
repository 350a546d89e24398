/*
 * Sends an analytics event whenever the sessions manager announces a completed task. Subscribe
 * connects the listener, and the handler adds the tuning and the number of completed tasks, both
 * read from the core model at that moment.
 */
using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.DailyPractice;

/// <summary>Reports a completed task, the number of tasks completed today, and the number of modules that the learner
/// has completed as <see cref="LearningPathProgress"/>.</summary>
internal sealed class PracticeSessionTaskCompletedEvent : ITypedEvent
{
    public string? TaskType;
    public int TasksCompleted;
    public string? TuningType;
    public string? LearningPathProgress;
}

internal static class PracticeSessionAnalytics
{
    /// <summary>
    /// The event passes the task first, while the handler takes the progress first. Both handler
    /// parameters are strings, so the compiler wouldn't notice if they were swapped.
    /// </summary>
    public static void Subscribe(PracticeSessionsManager sessions) =>
        sessions.OnPracticeSessionTaskCompletion.AddListener(
            static (task, progress) => OnPracticeSessionTaskCompletion(progress, task));

    public static void OnPracticeSessionTaskCompletion(string learningPathProgress, string taskType)
    {
        // The count reflects the session as stored when the event fires; a session without a task
        // list counts as 0.
        var model = CoreModelLocator.CoreModel.Value;
        Analytics.Track(new PracticeSessionTaskCompletedEvent
        {
            TaskType = taskType, LearningPathProgress = learningPathProgress,
            TasksCompleted =
                model.PracticeSessionData.CurrentPracticeSession.Tasks?.Count(static task => task.Completed) ?? 0,
            TuningType = $"{model.InstrumentDefinitionData.UkuleleTuning}",
        });
    }
}
