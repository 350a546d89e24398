namespace Orvo.Music.Instrument;

/// <summary>The chords of an instrument.</summary>
public interface IInstrumentDefinition
{
    /// <summary>The names of all known chords.</summary>
    IReadOnlyList<string> Chords { get; }
}

/// <summary>The strings of an instrument in one tuning, and the fingerings of its chords.</summary>
public interface IStringInstrumentDefinition : IInstrumentDefinition, IFretboardFingering
{
    /// <summary>The fret index of a muted string.</summary>
    int MutedStringFretIndex { get; }
}
