using System.Collections.Concurrent;
using Modules.Audio.Tuner;
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Modules.Init;

/// <summary>How chords are fingered in each tuning. Its document is read once, away from the main thread.</summary>
internal static class KnownChords
{
    public static Task<StringInstrumentDefinition> ReadChords(
        this IContentConfiguration configuration, TuningType tuning)
    {
        var tunings = Stage.GetState<State>();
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

    /// <summary>Those of a tuning that the learner has chosen, and nothing if they have chosen another
    /// meanwhile.</summary>
    public static async Task<StringInstrumentDefinition?> ReadChosenChords(
        this IContentConfiguration configuration, TuningType tuning)
    {
        var chords = await configuration.ReadChords(tuning);
        return tuning == CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning ? chords : null;
    }

    private sealed class State : ConcurrentDictionary<TuningType, Task<StringInstrumentDefinition>>;
}
