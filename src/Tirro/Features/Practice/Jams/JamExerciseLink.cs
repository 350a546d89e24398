using Modules.Audio;
using Tirro.Shell;

namespace Tirro.Practice;

using Orvo.Core;

/// <summary>What the jam page was opened with.</summary>
public sealed record JamExerciseViewModel(string Address);

public sealed class JamExerciseSceneData
{
    public JamExerciseProvider JamExerciseProvider { get; init; } = JamExerciseProvider.ReadPackaged();

    /// <summary>With the address of the page, once the learner has finished.</summary>
    public EngineEventWithString OnExerciseCompleted { get; } = new();

    /// <summary>In its place where hardly any music was heard.</summary>
    public EngineEventWithString OnLeftEarly { get; } = new();
}

public abstract class JamExerciseLink : ReactiveLink<JamExerciseViewModel, JamExerciseSceneData>;

/// <summary>The jam page in the scene.</summary>
public sealed class JamExerciseView : JamExerciseLink.SceneView, IPageOpened
{
    private readonly Observable<JamExerciseViewModel> _model = new(new(""));

    public override IMutableObservable<JamExerciseViewModel> CreateViewModel() => _model;

    public void Opened(Url address) => _model.Value = new(address.Path ?? "");
}
