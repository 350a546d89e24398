using Modules.Audio.Tuner;

namespace Tirro.Tune;

public readonly record struct UkuleleSettingsViewModelData(TuningType TuningType);

public readonly record struct UkuleleSettingsPageEvents()
{
    public SceneEvent<TuningType> OnInstrumentTuningChanged { get; } = new();

    public SceneEvent OnClose { get; } = new();
}

public abstract class UkuleleSettingsLink : ReactiveLink<UkuleleSettingsViewModelData, UkuleleSettingsPageEvents>;
