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
        model.InstrumentDefinitionData.UkuleleTuning == TuningType.D, model.ProfileData.IsLeftHanded) switch
    {
        (true, true) => "Filmed in G C E A, and the other way round",
        (true, false) => "Filmed in G C E A",
        (false, true) => "Filmed the other way round. Your diagrams fit.",
        _ => "",
    });
}
