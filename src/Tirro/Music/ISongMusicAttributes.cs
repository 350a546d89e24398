using Orvo.Music;

namespace Modules.Content.Music;

/// <summary>What there is to play in a song.</summary>
public interface ISongMusicAttributes
{
    List<string> Chords { get; }

    IReadOnlyDictionary<string, int>? ChordOccurrences { get; }

    /// <summary>The name of its strumming pattern.</summary>
    string? Strum { get; }

    /// <summary>The strings that are plucked one after the other in each bar, by their names. Most songs are
    /// strummed.</summary>
    IReadOnlyList<string> Picking => [];

    /// <summary>In beats a minute.</summary>
    float Tempo { get; }

    KeySignature? KeySignature { get; }

    TimeSignature TimeSignature { get; }
}
