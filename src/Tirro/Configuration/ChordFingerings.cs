using System.Collections.Concurrent;
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Modules.Init;

/// <summary>Provides the chord fingerings of each tuning. The file with them is read once, on another thread.</summary>
internal static class ChordFingerings
{
    /// <summary>Returns the fingerings of a tuning, which all callers share.</summary>
    public static Task<StringInstrumentDefinition> ReadChords(
        this IContentConfiguration configuration, TuningType tuning)
    {
        var tunings = Stage.GetState<State>();
        // If the file couldn't be read, it is tried again.
        if (tunings.GetValueOrDefault(tuning) is { IsFaulted: false } existing)
            return existing;
        var reading = Task.Run(() =>
        {
            StringInstrumentDefinition chords = new();
            chords.Init(configuration.InstrumentStringDefinitions(tuning));
            return chords;
        });
        tunings[tuning] = reading;
        return reading;
    }

    /// <summary>Returns the fingerings of the tuning that the learner has chosen, or null if they have chosen another
    /// one meanwhile.</summary>
    public static async Task<StringInstrumentDefinition?> ReadChordsIfCurrent(
        this IContentConfiguration configuration, TuningType tuning)
    {
        var chords = await configuration.ReadChords(tuning);
        return tuning == CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning ? chords : null;
    }

    private sealed class State : ConcurrentDictionary<TuningType, Task<StringInstrumentDefinition>>;
}
