using Orvo.Music.Instrument;

namespace Tirro.Model;

/// <summary>What the chord practice page shows. The instrument follows once its chords are read.</summary>
public sealed record ChordPracticeViewModel(
    ChordPracticeData ChordPractice, IStringInstrumentDefinition? InstrumentDefinition)
{
    /// <summary>String by string, instead of all at once.</summary>
    public bool IsPicked { get; init; }
}
