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

/// <summary>Provides the base classes for the two parts of a strumming page: the view, which finds the pattern, and the
/// content, which plays it.</summary>
public abstract class StrumPageViewLink : ReactiveLink<StrummingViewModel, StrumPageSceneData>;
