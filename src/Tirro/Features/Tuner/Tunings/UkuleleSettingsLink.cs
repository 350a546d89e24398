using Modules.Audio.Tuner;

namespace Tirro.Tune;

/// <summary>What the page for choosing a tuning shows.</summary>
public readonly record struct UkuleleSettingsViewModelData(TuningType TuningType);

public readonly record struct UkuleleSettingsPageEvents()
{
    public SceneEvent<TuningType> OnInstrumentTuningChanged { get; } = new();

    public SceneEvent OnClose { get; } = new();
}

/// <summary>Links the page for choosing a tuning with its part of the scene.</summary>
public abstract class UkuleleSettingsLink : ReactiveLink<UkuleleSettingsViewModelData, UkuleleSettingsPageEvents>;
