using Orvo.Music.Instrument;

namespace Tirro.Model;

/// What the chord practice page shows. The instrument follows once its chords are read.
public sealed record ChordPracticeViewModel(
    ChordPracticeData ChordPractice, IStringInstrumentDefinition? InstrumentDefinition);
