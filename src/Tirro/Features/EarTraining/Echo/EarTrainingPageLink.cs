using Orvo.Remoting.Storage;

namespace Tirro.EarTraining;

internal enum EarTrainingPage
{
    /// <summary>Tells how it goes.</summary>
    Onboarding,
    Lesson1,
}

/// <summary>What the page with tunes to play back shows.</summary>
internal readonly record struct EarTrainingPageViewModel(EarTrainingPage Page);

/// <summary>What the scene gives that page.</summary>
internal sealed record EarTrainingPageSceneData(IAssetProvider PageAssets)
{
    /// <summary>Where the slices of the recordings are on which the tunes are played.</summary>
    public string Url { get; init; } = "ears/samplers.json";
}

internal abstract class EarTrainingPageLink : ReactiveLink<EarTrainingPageViewModel, EarTrainingPageSceneData>;

/// <summary>Tunes to play back, in the scene.</summary>
internal sealed class EarTrainingPageView : EarTrainingPageLink.SceneView
{
    /// <summary>Whoever comes back begins at the beginning.</summary>
    protected override void DisableStep()
    {
        base.DisableStep();
        SetValue(default);
    }
}
