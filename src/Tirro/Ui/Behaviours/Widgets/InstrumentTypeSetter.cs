using Modules.Audio.Tuner;
using Tirro.Model;

namespace Tirro.Shell;

/// Stores which ukulele the learner plays, and ends the popup that asks for it.
public sealed class InstrumentTypeSetter : Behaviour
{
    private const string Baritone = "ukulelebaritone";

    public SceneEvent OnDone { get; } = [];

    /// That of the same object, unless the scene has another one.
    public PopupResolver? Resolver { get; set; }

    /// Another instrument has other lessons, so they are shown from their beginning.
    public void SetUkulele(string type)
    {
        var tuning =
            type.Equals(Baritone, StringComparison.OrdinalIgnoreCase) ? TuningType.Baritone : TuningType.Standard;
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(_ => new InstrumentDefinitionData(tuning));
        (Resolver ?? Object.Get<PopupResolver>())?.Dismiss($"{tuning}");
        OnDone.Raise();
    }
}
