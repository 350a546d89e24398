using Tirro.Model;

namespace Tirro.Practice;

/// <summary>What a strumming page tells the scene.</summary>
public sealed class StrumPageSceneData
{
    public SceneEvent OnOpen { get; } = [];

    public SceneEvent OnClose { get; } = [];

    /// <summary>With the address of the page, once the learner has finished.</summary>
    public EngineEventWithString OnStrumContentCompleted { get; } = new();
}

public abstract class StrumPageViewLink : ReactiveLink<StrummingViewModel, StrumPageSceneData>;
