using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>Where the course, the welcome and the instruments are loaded from.</summary>
internal sealed record EarTrainingSceneData(IAssetProvider PageAssets)
{
    public string CourseJsonUrl { get; init; } = "ears/course.json";

    public string OnboardingJsonUrl { get; init; } = "ears/onboarding.json";

    /// <summary>The file with the positions of the slices in the packaged recordings.</summary>
    public string SamplersJsonUrl { get; init; } = "ears/samplers.json";
}

/// <summary>The common base of the page's view and of its content.</summary>
internal abstract class EarTrainingLink : ReactiveLink<EarTrainingViewModel?, EarTrainingSceneData>;

/// <summary>Ear training in the scene. The rest of its address can name a single question.</summary>
internal sealed class EarTrainingExerciseView : EarTrainingLink.SceneView, IPageOpened
{
    private Url _address;

    public void Opened(Url address)
    {
        _address = address;
        DispatchUrl(address);
    }

    public void DispatchUrl(Url address) =>
        ContentViewObject?.Get<EarTrainingExerciseViewContent>()?.DispatchUrl(address);

    protected override void EnableStep()
    {
        base.EnableStep();
        DispatchUrl(_address);
    }

    /// <summary>Removes the content, so that the page begins at its home page the next time.</summary>
    protected override void DisableStep()
    {
        base.DisableStep();
        SetValue(null);
    }
}
