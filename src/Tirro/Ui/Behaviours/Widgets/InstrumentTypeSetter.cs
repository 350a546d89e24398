using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.UI;

/// <summary>Saves which ukulele the learner plays, and closes the popup that asks for it.</summary>
public sealed class InstrumentTypeSetter : Behaviour
{
    private const string Baritone = "ukulelebaritone";

    public SceneEvent OnDone { get; } = [];

    /// <summary>The popup to close. If null, the one on the same object is used.</summary>
    public PopupResolver? Resolver { get; set; }

    /// <summary>Saves the instrument: a baritone ukulele for "ukulelebaritone", and a standard one for any other text.
    /// Also resets the tuning, so that the lessons start from the beginning.</summary>
    public void SetUkulele(string type)
    {
        var tuning =
            type.Equals(Baritone, StringComparison.OrdinalIgnoreCase) ? TuningType.Baritone : TuningType.Standard;
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(_ => new InstrumentDefinitionData(tuning));
        (Resolver ?? Object.Get<PopupResolver>())?.Dismiss($"{tuning}");
        OnDone.Raise();
    }
}
