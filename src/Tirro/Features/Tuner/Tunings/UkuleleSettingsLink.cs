using Orvo.Music.Instrument;

namespace Tirro.Tuner;

/// <summary>What the page for choosing a tuning shows.</summary>
public readonly record struct UkuleleSettingsViewModelData(TuningType TuningType);

/// <summary>The events of the page for choosing a tuning.</summary>
public readonly record struct UkuleleSettingsPageEvents()
{
    public SceneEvent<TuningType> OnInstrumentTuningChanged { get; } = new();

    public SceneEvent OnClose { get; } = new();
}

/// <summary>Provides the base classes for the two parts of the page for choosing a tuning: the view, which stores the
/// choice, and the content, which shows the cards.</summary>
public abstract class UkuleleSettingsLink : ReactiveLink<UkuleleSettingsViewModelData, UkuleleSettingsPageEvents>;
