using Tirro.Model;

namespace Tirro.Learn;

/// <summary>The part of the daily practice that the path needs.</summary>
public interface IPracticeSessions
{
    /// <summary>Called once the lessons are loaded.</summary>
    void LoadPracticeSessionData(JsonNode document);

    /// <summary>The number of modules on the learner's path that were completed or skipped.</summary>
    int GetProgressionAmountForLearningPath(ContentVisitData visitData);

    /// <summary>Replaces today's tasks, unless the learner has begun them. Called when the learner has changed to
    /// another path, or gone back on theirs.</summary>
    void ReplaceUntouchedTasks();
}
