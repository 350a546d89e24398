using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Events about activities, such as songs, lessons and exercises. Features subscribe here instead of knowing
/// one another, and are called in the order in which they subscribed.</summary>
internal sealed class ActivityEvents
{
    public static ActivityEvents Current => Stage.GetState<ActivityEvents>();

    /// <summary>Finds a lesson of the path by its number and its module.</summary>
    public Func<int, string, JsonNode> FindLesson { get; set; } = static (_, _) => JsonNode.Missing;

    /// <summary>Raised when the learner has finished an activity, before it is recorded.</summary>
    public SceneEvent<FinishedActivity> Finished { get; } = new();

    /// <summary>Raised with the URL of a lesson that was skipped, because the learner can't do it or doesn't need
    /// it.</summary>
    public SceneEvent<string> Skipped { get; } = new();

    /// <summary>Raised after an event was added to the learner's record.</summary>
    public SceneEvent<ProgressionEvent> Recorded { get; } = new();
}
