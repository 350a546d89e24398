using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.VideoLessons;

using Orvo.Core;

/// <summary>Tells learners how their ukulele differs from the one in the videos.</summary>
internal static class VideoInstrumentNote
{
    /// <summary>The note; empty if there is no difference.</summary>
    public static IObservable<string> Text => CoreModelLocator.CoreModel.Cursor(static model => (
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
