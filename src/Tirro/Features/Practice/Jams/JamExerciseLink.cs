using Modules.Audio;
using Tirro.Shell;

namespace Tirro.Practice;

using Orvo.Core;

/// What the jam page was opened with.
public sealed record JamExerciseViewModel(string Address);

public sealed class JamExerciseSceneData
{
    public JamExerciseProvider JamExerciseProvider { get; init; } = JamExerciseProvider.ReadPackaged();

    /// With the address of the page, once the learner has finished.
    public EngineEventWithString OnExerciseCompleted { get; } = new();
}

public abstract class JamExerciseLink : ReactiveLink<JamExerciseViewModel, JamExerciseSceneData>;

/// The jam page in the scene.
public sealed class JamExerciseView : JamExerciseLink.SceneView, IOpened
{
    private readonly Observable<JamExerciseViewModel> _model = new(new(""));

    public override IMutableObservable<JamExerciseViewModel> CreateViewModel() => _model;

    public void Opened(Url address) => _model.Value = new(address.Path ?? "");
}
