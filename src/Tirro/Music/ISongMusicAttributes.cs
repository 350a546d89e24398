using Orvo.Music;

namespace Modules.Content.Music;

/// What there is to play in a song.
public interface ISongMusicAttributes
{
    List<string> Chords { get; }

    IReadOnlyDictionary<string, int>? ChordOccurrences { get; }

    /// The name of its strumming pattern.
    string? Strum { get; }

    /// In beats a minute.
    float Tempo { get; }

    KeySignature? KeySignature { get; }

    TimeSignature TimeSignature { get; }
}
