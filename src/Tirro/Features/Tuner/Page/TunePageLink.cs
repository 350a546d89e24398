using Modules.Audio.Tuner;
using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Tune;

/// <summary>What the tune page shows.</summary>
public sealed record TunerViewModelData(TunePageData TunePageData, TunerType TunerType);

/// <summary>What the scene gives the tune page, and hears of it.</summary>
public sealed class TunePageStaticData
{
    public required Func<TuningType, TunerInstrumentDefinition> TunerDefinition { get; init; }

    /// <summary>Has what is offered once the instrument is in tune.</summary>
    public required IAssetProvider Assets { get; init; }

    /// <summary>With the address of the page.</summary>
    public EngineEventWithString OnTuningCompleted { get; } = new();

    public EngineEventWithString OnSkipTuningLesson { get; } = new();

    public SceneEvent OnTunerTutorialStarted { get; } = new();

    public SceneEvent OnTunerTutorialCompleted { get; } = new();
}

public abstract class TunePageLink : ReactiveLink<TunerViewModelData, TunePageStaticData>;
