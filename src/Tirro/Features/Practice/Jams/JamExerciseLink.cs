using Modules.Audio;
using Tirro.Shell;

namespace Tirro.Practice;

using Orvo.Core;

/// <summary>The address with which the jam page was opened.</summary>
public sealed record JamExerciseViewModel(string Address);

/// <summary>The jams, and the events of the page.</summary>
public sealed class JamExerciseSceneData
{
    public JamExerciseProvider JamExerciseProvider { get; init; } = JamExerciseProvider.ReadPackaged();

    /// <summary>Raised with the page's address when the learner has jammed long enough.</summary>
    public EngineEventWithString OnExerciseCompleted { get; } = new();

    /// <summary>Raised with the page's address when the learner leaves earlier.</summary>
    public EngineEventWithString OnLeftEarly { get; } = new();
}

/// <summary>Joins the two parts of the jam page: its view reads the address, and its content plays the jam.</summary>
public abstract class JamExerciseLink : ReactiveLink<JamExerciseViewModel, JamExerciseSceneData>;

/// <summary>Takes the jam from the page's address.</summary>
public sealed class JamExerciseView : JamExerciseLink.SceneView, IPageOpened
{
    private readonly Observable<JamExerciseViewModel> _model = new(new(""));

    public override IMutableObservable<JamExerciseViewModel> CreateViewModel() => _model;

    public void Opened(Url address) => _model.Value = new(address.Path ?? "");
}
