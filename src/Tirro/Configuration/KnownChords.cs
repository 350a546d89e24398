using System.Collections.Concurrent;
using Modules.Audio.Tuner;
using Orvo.Music.Instrument;

namespace Modules.Init;

/// How chords are fingered in each tuning. Its document is read once, away from the main thread.
internal static class KnownChords
{
    public static Task<StringInstrumentDefinition> ReadChords(
        this IContentConfiguration configuration, TuningType tuning)
    {
        var tunings = Stage.Of<Tunings>();
        // What could not be read is tried again.
        if (tunings.GetValueOrDefault(tuning) is { IsFaulted: false } known)
            return known;
        return tunings[tuning] = Task.Run(() =>
        {
            StringInstrumentDefinition chords = new();
            chords.Init(configuration.InstrumentStringDefinitions(tuning));
            return chords;
        });
    }

    private sealed class Tunings : ConcurrentDictionary<TuningType, Task<StringInstrumentDefinition>>;
}
