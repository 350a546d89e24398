using Modules.Audio.Tuner;

namespace Tirro.Tune;

/// <summary>What the page for the instrument's tuning shows.</summary>
public readonly record struct UkuleleSettingsViewModelData(TuningType TuningType);

/// <summary>What the scene hears of that page.</summary>
public readonly record struct UkuleleSettingsPageEvents()
{
    public SceneEvent<TuningType> OnInstrumentTuningChanged { get; } = new();

    public SceneEvent OnClose { get; } = new();
}

public abstract class UkuleleSettingsLink : ReactiveLink<UkuleleSettingsViewModelData, UkuleleSettingsPageEvents>;
