using Modules.Content.Music;
using Orvo.Music.Instrument;

namespace Tirro.PlayAlong;

/// <summary>The song that the play-along page has open. All parameters are null while none is loaded.</summary>
internal sealed record TirrookePlayerData(
    IKaraokeContent? Content = null, IStringInstrumentDefinition? Fingering = null,
    ISongStreamingOptions? StreamingOptions = null, IReadOnlyList<string>? ChordList = null)
{
    /// <summary>The URL that opens the song again in its playlist or lesson.</summary>
    public string SongUrl { get; init; } = "";

    public SongStrumming? Strumming { get; init; }

    public SongPlaylist Playlist { get; init; } = SongPlaylist.None;

    public PlayListSongInfoData? PositionInPlaylist { get; init; }

    public SongCheckpoint Checkpoint { get; init; } = SongCheckpoint.Start;
}

/// <summary>Where the learner has left a song, so that it can continue there.</summary>
/// <param name="Position">In measures.</param>
/// <param name="NormalizedTempo">In per cent of the original tempo.</param>
internal sealed record SongCheckpoint(float Position, float NormalizedTempo)
{
    public static SongCheckpoint Start { get; } = new(0, 100);

    /// <summary>Whether the song has counted as played.</summary>
    public bool IsCountedAsPlayed { get; init; }

    /// <summary>The measures that were played, in order. Repeated ones are there several times.</summary>
    public IReadOnlyCollection<int> PlayedMeasures { get; init; } = [];

    /// <summary>What was heard so far; null for a song that begins.</summary>
    public Playthrough? Playthrough { get; init; }

    /// <summary>The result, if the song has ended.</summary>
    public SongResult? Result { get; init; }

    /// <summary>Whether the song begins by itself.</summary>
    public bool StartsPlaying { get; init; }

    /// <summary>Returns the start of the song, from where it plays again in the same tempo.</summary>
    public SongCheckpoint Restart() => Start with { NormalizedTempo = NormalizedTempo, StartsPlaying = true };
}
