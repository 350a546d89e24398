using Tirro.Model;

namespace Tirro.Tune;

using Orvo.Core;

public sealed class UkuleleSettingsView : UkuleleSettingsLink.SceneView
{
    /// <summary>Another tuning has other lessons, so the learn page begins again.</summary>
    public override IMutableObservable<UkuleleSettingsViewModelData> CreateViewModel() =>
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().CursorGetSet(
            static instrument => new UkuleleSettingsViewModelData(instrument.UkuleleTuning),
            static (_, view) => new InstrumentDefinitionData(view.TuningType));
}
