using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.Tuner;

using Orvo.Core;

/// <summary>A label with the name of the learner's tuning.</summary>
public sealed class TunePageCurrentTuning : BasicBehaviour
{
    private IObservable<InstrumentDefinitionData>? _instrument;
    private Action<InstrumentDefinitionData>? _update;

    /// <summary>The label that shows the text.</summary>
    public required TextLabel Mesh { get; init; }

    public bool ShowTuningName { get; init; } = true;

    /// <summary>Gives the text after the name, such as the notes of the strings.</summary>
    public Func<TuningType, string>? Detail { get; init; }

    public static string NameOf(TuningType tuning) => tuning switch
    {
        TuningType.LowG => "Low G",
        TuningType.D => "D tuning",
        _ => $"{tuning}",
    };

    public void UpdatePageContent(InstrumentDefinitionData instrument) =>
        Mesh.Text = ShowTuningName ? NameOf(instrument.UkuleleTuning) + Detail?.Invoke(instrument.UkuleleTuning) : "";

    protected override void WakeStep()
    {
        _instrument = CoreModelLocator.CoreModel.CursorInstrumentDefinitionData();
        _update = UpdatePageContent;
        _instrument.Subscribe(_update, ObservableSubscription.Hot);
    }

    protected override void DestroyStep()
    {
        if (_update is not null)
            _instrument.Unsubscribe(_update);
    }
}
