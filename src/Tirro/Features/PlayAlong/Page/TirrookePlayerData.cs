using Modules.Audio.Chords;
using Modules.Content.Music;
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>The song that the page has open; nothing while none is loaded.</summary>
internal sealed record TirrookePlayerData(
    IKaraokeContent? Content = null, IStringInstrumentDefinition? Fingering = null,
    ISongStreamingOptions? StreamingOptions = null, IReadOnlyList<string>? ChordList = null)
{
    /// <summary>By which anybody can open the song just so, in its playlist or its lesson.</summary>
    public string Address { get; init; } = "";

    public SongStrumming? Strumming { get; init; }

    public SongPlaylist Playlist { get; init; } = SongPlaylist.None;

    public PlayListSongInfoData? PositionInPlaylist { get; init; }

    public SongCheckpoint Begin { get; init; } = SongCheckpoint.Start;
}

/// <summary>Where in a song one is, in measures, and how fast it goes, in per cent of its own tempo.</summary>
internal sealed record SongCheckpoint(float Position, float NormalizedTempo)
{
    public static SongCheckpoint Start { get; } = new(0, 100);

    /// <summary>The song was played so far that it needn't count again.</summary>
    public bool HasCounted { get; init; }

    /// <summary>The measures that were played and not passed over.</summary>
    public IReadOnlyCollection<int> PlayedMeasures { get; init; } = [];

    /// <summary>What was heard up to there; nothing for a song that begins.</summary>
    public Playthrough? Heard { get; init; }

    /// <summary>For a song that is through: how it went.</summary>
    public SongResult? Result { get; init; }
}

/// <summary>With what was heard of the chords, if somebody listened.</summary>
internal sealed record SongResult(int Stars, ChordHistoryDatapoint? Heard)
{
    /// <summary>How much of the song was played and not passed over, of 1.</summary>
    public float PlayedShare { get; init; } = 1;

    public bool HasHeardStrums { get; init; }

    /// <summary>What most strums had that weren't the chord, if it was mostly one thing.</summary>
    public StrumResult? Reason { get; init; }
}
