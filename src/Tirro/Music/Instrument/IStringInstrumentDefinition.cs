namespace Orvo.Music.Instrument;

public interface IInstrumentDefinition
{
    /// The names of all that it knows.
    IReadOnlyList<string> Chords { get; }
}

public interface IStringInstrumentDefinition : IInstrumentDefinition, IFretboardFingering
{
    /// Stands for a string that stays silent.
    int MutedStringFretIndex { get; }
}
