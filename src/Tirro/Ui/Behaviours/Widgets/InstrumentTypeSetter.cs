using Modules.Audio.Tuner;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Stores which ukulele the learner plays, and ends the popup that asks for it.</summary>
public sealed class InstrumentTypeSetter : Behaviour
{
    private const string Baritone = "ukulelebaritone";

    public SceneEvent OnDone { get; } = [];

    /// <summary>That of the same object, unless the scene has another one.</summary>
    public PopupResolver? Resolver { get; set; }

    /// <summary>Another instrument has other lessons, so they are shown from their beginning.</summary>
    public void SetUkulele(string type)
    {
        var tuning =
            type.Equals(Baritone, StringComparison.OrdinalIgnoreCase) ? TuningType.Baritone : TuningType.Standard;
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(_ => new InstrumentDefinitionData(tuning));
        (Resolver ?? Object.Get<PopupResolver>())?.Dismiss($"{tuning}");
        OnDone.Raise();
    }
}
