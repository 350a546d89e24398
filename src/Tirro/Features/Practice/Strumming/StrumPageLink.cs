using Tirro.Model;

namespace Tirro.Practice;

/// <summary>The events of a page on which strumming is practised.</summary>
public sealed class StrumPageSceneData
{
    public SceneEvent OnOpen { get; } = [];

    public SceneEvent OnClose { get; } = [];

    /// <summary>Raised with the page's URL when the learner has finished.</summary>
    public EngineEventWithString OnStrumContentCompleted { get; } = new();
}

/// <summary>Joins the two parts of a strumming page: its view finds the pattern, and its content plays it.</summary>
public abstract class StrumPageViewLink : ReactiveLink<StrummingViewModel, StrumPageSceneData>;
