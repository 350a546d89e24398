using Tirro.Model;

namespace Tirro.Learn;

/// <summary>The part of the daily practice that the path needs.</summary>
public interface IPracticeSessions
{
    /// <summary>Called once the lessons are loaded.</summary>
    void LoadPracticeSessionData(JsonNode document);

    /// <summary>The numbers of the modules on the learner's path that they know. There can be gaps, since some
    /// modules are also courses, which are always open.</summary>
    IReadOnlySet<int> GetLearnedModules();

    /// <summary>Whether the learner has a daily practice, which needs a few modules.</summary>
    bool GetPracticeSessionsUnlocked(ContentVisitData visitData);
}
