namespace Orvo.Music.Instrument;

public interface IInstrumentDefinition
{
    /// <summary>The names of all known chords.</summary>
    IReadOnlyList<string> Chords { get; }
}

public interface IStringInstrumentDefinition : IInstrumentDefinition, IFretboardFingering
{
    /// <summary>The fret index of a muted string.</summary>
    int MutedStringFretIndex { get; }
}
