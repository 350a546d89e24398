namespace Orvo.Music.Instrument;

public interface IInstrumentDefinition
{
    /// <summary>The names of all that it knows.</summary>
    IReadOnlyList<string> Chords { get; }
}

public interface IStringInstrumentDefinition : IInstrumentDefinition, IFretboardFingering
{
    /// <summary>Stands for a string that stays silent.</summary>
    int MutedStringFretIndex { get; }
}
