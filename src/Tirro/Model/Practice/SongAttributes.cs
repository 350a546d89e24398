using Modules.Content.Music;
using Orvo.Music;

namespace Tirro.Model;

/// <summary>Tempo, chords and strumming of an exercise, for pages that usually get them from a song of the
/// catalog.</summary>
public sealed record SongAttributes(
    float Tempo, string? Strum, List<string> Chords, IReadOnlyDictionary<string, int>? ChordOccurrences,
    KeySignature? KeySignature, TimeSignature TimeSignature) : ISongMusicAttributes
{
    public SongAttributes() : this(
        0, null, [], new Dictionary<string, int>(), new KeySignature(0, ModeType.Major), new TimeSignature(4, 4, 0))
    { }
}
