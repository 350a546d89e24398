using Orvo.Music.Instrument;

namespace Tirro.Model;

/// <summary>What the chord practice page shows. The instrument is null until its chords have loaded.</summary>
public sealed record ChordPracticeViewModel(
    ChordPracticeData ChordPractice, IStringInstrumentDefinition? InstrumentDefinition)
{
    /// <summary>Whether the strings are plucked one by one, instead of strummed.</summary>
    public bool IsPicked { get; init; }
}
