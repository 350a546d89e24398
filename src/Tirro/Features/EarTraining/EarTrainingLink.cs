using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>Where the course, the onboarding and the instruments are loaded from.</summary>
internal sealed record EarTrainingSceneData(IAssetProvider PageAssets)
{
    public string CourseJsonUrl { get; init; } = "ears/course.json";

    public string OnboardingJsonUrl { get; init; } = "ears/onboarding.json";

    /// <summary>The file that describes the instruments, see <see cref="InstrumentLoader"/>.</summary>
    public string SamplersJsonUrl { get; init; } = "ears/samplers.json";
}

/// <summary>The common base of the page's view and of its content.</summary>
internal abstract class EarTrainingLink : ReactiveLink<EarTrainingViewModel?, EarTrainingSceneData>;

/// <summary>The view of the ear-training page. The rest of its URL can name a single question.</summary>
internal sealed class EarTrainingExerciseView : EarTrainingLink.SceneView, IPageOpened
{
    private Url _url;

    public void Opened(Url url)
    {
        _url = url;
        DispatchUrl(url);
    }

    public void DispatchUrl(Url url) =>
        ContentViewObject?.Get<EarTrainingExerciseViewContent>()?.DispatchUrl(url);

    protected override void EnableStep()
    {
        base.EnableStep();
        DispatchUrl(_url);
    }

    /// <summary>Removes the content, so that the page begins at its home page the next time.</summary>
    protected override void DisableStep()
    {
        base.DisableStep();
        SetValue(null);
        InstrumentLoader.Release().LogErrors();
    }
}
