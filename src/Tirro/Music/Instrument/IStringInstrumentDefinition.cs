namespace Orvo.Music.Instrument;

public interface IStringInstrumentDefinition : IInstrumentDefinition, IFretboardFingering
{
    /// Stands for a string that stays silent.
    int MutedStringFretIndex { get; }
}
