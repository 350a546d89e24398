using Orvo.Music;

namespace Modules.Content.Music;

/// <summary>What there is to play in a song.</summary>
public interface ISongMusicAttributes
{
    List<string> Chords { get; }

    IReadOnlyDictionary<string, int>? ChordOccurrences { get; }

    /// <summary>The name of its strumming pattern.</summary>
    string? Strum { get; }

    /// <summary>In beats a minute.</summary>
    float Tempo { get; }

    KeySignature? KeySignature { get; }

    TimeSignature TimeSignature { get; }
}
