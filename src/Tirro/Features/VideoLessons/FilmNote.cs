using Modules.Audio.Tuner;
using Tirro.Model;

namespace Tirro.Practice;

using Orvo.Core;

/// <summary>Says in which way a learner's own ukulele differs from the one that is filmed, before they
/// wonder.</summary>
internal static class FilmNote
{
    /// <summary>None for whoever holds it as the films do.</summary>
    public static IObservable<string> Words => CoreModelLocator.CoreModel.Cursor(static model => (
        model.InstrumentDefinitionData.UkuleleTuning, model.ProfileData.IsLeftHanded) switch
    {
        (TuningType.D, true) => "Filmed in G C E A, and the other way round",
        (TuningType.D, false) => "Filmed in G C E A",
        (TuningType.LowG, true) => "Filmed with a high G, and the other way round",
        (TuningType.LowG, false) => "Filmed with a high G",
        (_, true) => "Filmed the other way round. Your diagrams fit.",
        _ => "",
    });
}
