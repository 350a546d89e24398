using Tirro.Model;

namespace Tirro.Learning;

/// <summary>What is told of activities, once, for everybody whom it concerns. They hear it in the order in which they
/// have asked, and needn't know one another.</summary>
internal sealed class ActivityNews
{
    public static ActivityNews Own => Stage.GetState<ActivityNews>();

    /// <summary>Finds a lesson of the path by its number and its module.</summary>
    public Func<int, string, JsonNode> LessonOf { get; set; } = static (_, _) => JsonNode.Missing;

    public SceneEvent<FinishedActivity> Finished { get; } = new();

    /// <summary>The address of a lesson that the learner can't do, or needn't.</summary>
    public SceneEvent<string> Skipped { get; } = new();

    /// <summary>Stands in the learner's record now.</summary>
    public SceneEvent<ProgressionEvent> Recorded { get; } = new();
}
