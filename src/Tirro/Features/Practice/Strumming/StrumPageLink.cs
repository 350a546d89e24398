using Tirro.Model;

namespace Tirro.Practice;

/// What a strumming page tells the scene.
public sealed class StrumPageSceneData
{
    public SceneEvent OnOpen { get; } = [];

    public SceneEvent OnClose { get; } = [];

    /// With the address of the page, once the learner has finished.
    public EngineEventWithString OnStrumContentCompleted { get; } = new();
}

public abstract class StrumPageViewLink : ReactiveLink<StrummingViewModel, StrumPageSceneData>;
