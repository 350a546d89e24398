using Modules.Audio.Tuner;
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Model;

namespace Tirro.Tuner;

/// <summary>The state of the tuner, and how the learner has come to it.</summary>
public sealed record TunerViewModelData(TunePageData TunePageData, TunerType TunerType);

/// <summary>What the application gives the tuner, and the tuner's events.</summary>
public sealed class TunePageStaticData
{
    public required Func<TuningType, TunerInstrumentDefinition> TunerDefinition { get; init; }

    /// <summary>Contains the songs that are offered once the instrument is in tune.</summary>
    public required IAssetProvider Assets { get; init; }

    /// <summary>Raised with the URL of the page.</summary>
    public EngineEventWithString OnTuningCompleted { get; } = new();

    public EngineEventWithString OnSkipTuningLesson { get; } = new();

    public SceneEvent OnTunerTutorialStarted { get; } = new();

    public SceneEvent OnTunerTutorialCompleted { get; } = new();
}

/// <summary>Provides the base classes for the two parts of the tuner: the view, which reads the URL, and the content,
/// which tunes the strings.</summary>
public abstract class TunePageLink : ReactiveLink<TunerViewModelData, TunePageStaticData>;
