using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Reports a completed task, the number of tasks done today, and the number of modules that the learner has
/// completed.</summary>
internal sealed class PracticeSessionTaskCompletedEvent : ITypedEvent
{
    public string? TaskType;
    public int TasksCompleted;
    public string? TuningType;
    public string? LearningPathProgress;
}

/// <summary>Reports the completed tasks of the daily practice.</summary>
internal static class PracticeSessionAnalytics
{
    public static void Subscribe(PracticeSessionsManager sessions) => sessions.OnPracticeSessionTaskCompletion.AddListener(
        static (task, progress) => OnPracticeSessionTaskCompletion(progress, task));

    public static void OnPracticeSessionTaskCompletion(string learningPathProgress, string taskType)
    {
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
