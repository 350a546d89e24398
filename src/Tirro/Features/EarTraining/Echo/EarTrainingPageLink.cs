using Orvo.Remoting.Storage;

namespace Tirro.EarTraining;

/// <summary>The parts of the page on which tunes are played back.</summary>
internal enum EchoPageSection
{
    /// <summary>Explains how tunes are played back.</summary>
    Onboarding,
    Lesson1,
}

/// <summary>Which part of the page is shown.</summary>
internal readonly record struct EarTrainingPageViewModel(EchoPageSection Page);

/// <summary>Where the recordings of the tunes are loaded from.</summary>
internal sealed record EarTrainingPageSceneData(IAssetProvider PageAssets)
{
    /// <summary>The file that describes the instruments, see <see cref="InstrumentLoader"/>.</summary>
    public string Url { get; init; } = "ears/samplers.json";
}

/// <summary>The common base of the view and the content of the page on which tunes are played back.</summary>
internal abstract class EarTrainingPageLink : ReactiveLink<EarTrainingPageViewModel, EarTrainingPageSceneData>;

/// <summary>The view of the page on which tunes are played back.</summary>
internal sealed class EarTrainingPageView : EarTrainingPageLink.SceneView
{
    /// <summary>Removes the content, so that the page starts from its beginning the next time.</summary>
    protected override void DisableStep()
    {
        base.DisableStep();
        SetValue(default);
        InstrumentLoader.Release().LogErrors();
    }
}
