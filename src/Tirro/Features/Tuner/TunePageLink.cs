using Modules.Audio.Tuner;
using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Tune;

/// What the tune page shows.
public sealed record TunerViewModelData(TunePageData TunePageData, TunerType TunerType);

/// What the scene gives the tune page, and hears of it.
public sealed class TunePageStaticData
{
    public required Func<TuningType, TunerInstrumentDefinition> TunerDefinition { get; init; }

    /// Has what is offered once the instrument is in tune.
    public required IAssetProvider Assets { get; init; }

    /// With the address of the page.
    public EngineEventWithString OnTuningCompleted { get; } = new();

    public EngineEventWithString OnSkipTuningLesson { get; } = new();

    public SceneEvent OnTunerTutorialStarted { get; } = new();

    public SceneEvent OnTunerTutorialCompleted { get; } = new();
}

public abstract class TunePageLink : ReactiveLink<TunerViewModelData, TunePageStaticData>;
