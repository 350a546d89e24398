using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Practises what the path has taught, and so knows how far that is.</summary>
public interface IPracticeSessions
{
    /// <summary>The lessons have been loaded.</summary>
    void LoadPracticeSessionData(JsonNode document);

    /// <summary>How many modules of the learner's path are completed or were skipped.</summary>
    int GetProgressionAmountForLearningPath(ContentVisitData visitData);
}
