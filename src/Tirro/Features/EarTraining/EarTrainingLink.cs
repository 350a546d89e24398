using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>What the scene gives the page.</summary>
internal sealed record EarTrainingSceneData(IAssetProvider PageAssets)
{
    public string CourseJsonUrl { get; init; } = "ears/course.json";

    public string OnboardingJsonUrl { get; init; } = "ears/onboarding.json";

    /// <summary>Where the slices of the recordings are, which come with the application.</summary>
    public string SamplersJsonUrl { get; init; } = "ears/samplers.json";
}

internal abstract class EarTrainingLink : ReactiveLink<EarTrainingViewModel?, EarTrainingSceneData>;

/// <summary>Ear training in the scene. Below its address stands the one question that a link is about.</summary>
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

    /// <summary>Whoever comes back begins at home, and doesn't see for a moment where they were.</summary>
    protected override void DisableStep()
    {
        base.DisableStep();
        SetValue(null);
    }
}
