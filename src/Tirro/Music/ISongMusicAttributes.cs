using Orvo.Music;

namespace Modules.Content.Music;

/// <summary>The musical attributes of a song.</summary>
public interface ISongMusicAttributes
{
    List<string> Chords { get; }

    /// <summary>How often each chord occurs.</summary>
    IReadOnlyDictionary<string, int>? ChordOccurrences { get; }

    /// <summary>The id of the song's strumming pattern.</summary>
    string? Strum { get; }

    /// <summary>The names of the strings that are picked one after another in each bar. Empty for songs that are
    /// strummed.</summary>
    IReadOnlyList<string> Picking => [];

    /// <summary>The tempo in beats per minute.</summary>
    float Tempo { get; }

    KeySignature? KeySignature { get; }

    TimeSignature TimeSignature { get; }
}
