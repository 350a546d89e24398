using Modules.Audio.Tuner;

namespace Tirro.Tune;

/// <summary>What the page for choosing a tuning shows.</summary>
public readonly record struct UkuleleSettingsViewModelData(TuningType TuningType);

public readonly record struct UkuleleSettingsPageEvents()
{
    public SceneEvent<TuningType> OnInstrumentTuningChanged { get; } = new();

    public SceneEvent OnClose { get; } = new();
}

/// <summary>Joins the two parts of the page for choosing a tuning: its view stores the choice, and its content shows
/// the cards.</summary>
public abstract class UkuleleSettingsLink : ReactiveLink<UkuleleSettingsViewModelData, UkuleleSettingsPageEvents>;
