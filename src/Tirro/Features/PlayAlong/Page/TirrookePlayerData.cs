using Modules.Audio.Chords;
using Modules.Content.Music;
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>The song that the page has open. All is null while none is loaded.</summary>
internal sealed record TirrookePlayerData(
    IKaraokeContent? Content = null, IStringInstrumentDefinition? Fingering = null,
    ISongStreamingOptions? StreamingOptions = null, IReadOnlyList<string>? ChordList = null)
{
    /// <summary>The address that opens the song again in its playlist or lesson.</summary>
    public string Address { get; init; } = "";

    public SongStrumming? Strumming { get; init; }

    public SongPlaylist Playlist { get; init; } = SongPlaylist.None;

    public PlayListSongInfoData? PositionInPlaylist { get; init; }

    public SongCheckpoint Checkpoint { get; init; } = SongCheckpoint.Start;
}

/// <summary>A position in a song, in measures, and its tempo, in per cent of the original.</summary>
internal sealed record SongCheckpoint(float Position, float NormalizedTempo)
{
    public static SongCheckpoint Start { get; } = new(0, 100);

    /// <summary>Whether the song has counted as played.</summary>
    public bool HasCounted { get; init; }

    /// <summary>The measures that were played, without those that were skipped.</summary>
    public IReadOnlyCollection<int> PlayedMeasures { get; init; } = [];

    /// <summary>What was heard so far; null for a song that begins.</summary>
    public Playthrough? Playthrough { get; init; }

    /// <summary>The result, if the song has ended.</summary>
    public SongResult? Result { get; init; }
}

/// <summary>The result of a song. The chords are null if the microphone couldn't hear.</summary>
internal sealed record SongResult(int Stars, ChordHistoryDatapoint? HeardChords)
{
    /// <summary>The share of the song that was played, from 0 to 1.</summary>
    public float PlayedShare { get; init; } = 1;

    public bool HasHeardStrums { get; init; }

    /// <summary>What was wrong with more than half of the strums; null if nothing stands out.</summary>
    public StrumResult? MainFault { get; init; }
}
