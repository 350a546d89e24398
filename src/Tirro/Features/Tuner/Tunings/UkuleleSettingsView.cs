using Tirro.Model;

namespace Tirro.Tuner;

/// <summary>Reads and stores the learner's tuning for the page on which it is chosen.</summary>
public sealed class UkuleleSettingsView : UkuleleSettingsLink.SceneView
{
    /// <summary>Returns a view of the stored tuning. When it is changed, the learn page begins again, since another
    /// tuning has other lessons.</summary>
    public override IMutableObservable<UkuleleSettingsViewModelData> CreateViewModel() =>
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().CursorGetSet(
            static instrument => new UkuleleSettingsViewModelData(instrument.UkuleleTuning),
            static (_, view) => new InstrumentDefinitionData(view.TuningType));
}
