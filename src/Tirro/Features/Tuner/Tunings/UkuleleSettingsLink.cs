using Modules.Audio.Tuner;

namespace Tirro.Tune;

/// What the page for the instrument's tuning shows.
public readonly record struct UkuleleSettingsViewModelData(TuningType TuningType);

/// What the scene hears of that page.
public readonly record struct UkuleleSettingsPageEvents()
{
    public SceneEvent<TuningType> OnInstrumentTuningChanged { get; } = new();

    public SceneEvent OnClose { get; } = new();
}

public abstract class UkuleleSettingsLink : ReactiveLink<UkuleleSettingsViewModelData, UkuleleSettingsPageEvents>;
