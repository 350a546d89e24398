using Modules.Content.Music;
using Orvo.Music.Strum;

namespace Tirro.Model;

/// <summary>What the strumming page shows of one song or exercise.</summary>
public sealed record StrummingViewModel(
    string? CurrentSongId, ISongMusicAttributes SongAttributes, IStrummingProvider StrummingPatternPool, string StrumId,
    bool UseStrumPractice, string VimeoId, float BaseTempo, StrumViewMode ViewMode, string[]? Chords)
{
    /// <summary>The tempo in beats per minute.</summary>
    private const float DefaultTempo = 80;

    public StrummingViewModel() : this(
        null, new SongAttributes(), new StrummingPatternPool(), "", false, "", DefaultTempo, StrumViewMode.Unset, null)
    { }
}
