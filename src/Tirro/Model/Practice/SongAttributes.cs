using Modules.Content.Music;
using Orvo.Music;

namespace Tirro.Model;

/// <summary>Stands in for a song where an exercise is strummed.</summary>
public sealed record SongAttributes(
    float Tempo, string? Strum, List<string> Chords, IReadOnlyDictionary<string, int>? ChordOccurrences,
    KeySignature? KeySignature, TimeSignature TimeSignature) : ISongMusicAttributes
{
    public SongAttributes() : this(
        0, null, [], new Dictionary<string, int>(), new KeySignature(0, ModeType.Major), new TimeSignature(4, 4, 0))
    { }
}
