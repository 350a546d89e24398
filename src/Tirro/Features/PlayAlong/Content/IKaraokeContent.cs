using Orvo.Music;

namespace Tirro.PlayAlong;

/// <summary>A song as the page shows it, bar by bar.</summary>
public interface IKaraokeContent
{
    string SongId { get; }

    IReadOnlyList<IKaraokeContentSection> Sections { get; }

    ITransport Transport { get; }

    /// <summary>The song's own, in beats a minute.</summary>
    float Tempo { get; }

    float BeatsPerMeasure { get; }

    TimeSignature TimeSignature { get; }

    int NormalizedTempo { get; }
}

/// <summary>A song that is played from a playlist.</summary>
public interface IPlaylistContent
{
    string PlaylistId { get; }

    int PositionInPlaylist { get; }
}

/// <summary>One bar. Position and duration are measures of the transport.</summary>
public interface IKaraokeContentSection
{
    float Position { get; }

    float Duration { get; }

    IReadOnlyList<IKaraokeContentChord> Chords { get; }

    IReadOnlyList<IKaraokeContentLyric> Lyrics { get; }

    /// <summary>Where the metre changes.</summary>
    TimeSignature? TimeSignature { get; }
}

public interface IKaraokeContentChord
{
    /// <summary>The name of the chord, or the number of a beat that counts in; none for a rest.</summary>
    string? Id { get; }

    float Position { get; }

    /// <summary>The scheduler makes a chord last until the next one.</summary>
    float Duration { get; set; }
}

/// <summary>Position and duration are shares of the bar.</summary>
public interface IKaraokeContentLyric
{
    string Text { get; }

    float Position { get; }

    float Duration { get; }
}
