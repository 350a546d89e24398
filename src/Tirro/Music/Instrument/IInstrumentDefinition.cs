namespace Orvo.Music.Instrument;

public interface IInstrumentDefinition
{
    /// The names of all that it knows.
    IReadOnlyList<string> Chords { get; }
}
