using Modules.Audio;
using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>What the jam page has to show.</summary>
/// <param name="UrlPath">The path of the page's URL. It names the jam, or a lesson that leads to one.</param>
public sealed record JamExerciseViewModel(string UrlPath);

/// <summary>The jams on offer, and the events of the jam page. A jam is a set of backing tracks to play along
/// with.</summary>
public sealed class JamExerciseSceneData
{
    public JamExerciseProvider JamExerciseProvider { get; init; } = JamExerciseProvider.ReadPackaged();

    /// <summary>Raised with the page's URL when the learner has jammed long enough.</summary>
    public EngineEventWithString OnExerciseCompleted { get; } = new();

    /// <summary>Raised with the page's URL when the learner leaves earlier.</summary>
    public EngineEventWithString OnLeftEarly { get; } = new();
}

/// <summary>Provides the base classes for the two parts of the jam page: the view, which reads the URL, and the
/// content, which plays the jam.</summary>
public abstract class JamExerciseLink : ReactiveLink<JamExerciseViewModel, JamExerciseSceneData>;

/// <summary>The view of the jam page, which reads the jam from the page's URL.</summary>
public sealed class JamExerciseView : JamExerciseLink.SceneView, IPageOpened
{
    private readonly Observable<JamExerciseViewModel> _model = new(new(""));

    public override IMutableObservable<JamExerciseViewModel> CreateViewModel() => _model;

    public void Opened(Url url) => _model.Value = new(url.Path ?? "");
}
