using Orvo.Music;

namespace Tirro.PlayAlong;

/// A song as the page shows it, bar by bar.
public interface IKaraokeContent
{
    string SongId { get; }

    IReadOnlyList<IKaraokeContentSection> Sections { get; }

    ITransport Transport { get; }

    /// The song's own, in beats a minute.
    float Tempo { get; }

    float BeatsPerMeasure { get; }

    TimeSignature TimeSignature { get; }

    int NormalizedTempo { get; }
}

/// A song that is played from a playlist.
public interface IPlaylistContent
{
    string PlaylistId { get; }

    int PositionInPlaylist { get; }
}

/// One bar. Position and duration are measures of the transport.
public interface IKaraokeContentSection
{
    float Position { get; }

    float Duration { get; }

    IReadOnlyList<IKaraokeContentChord> Chords { get; }

    IReadOnlyList<IKaraokeContentLyric> Lyrics { get; }

    /// Where the metre changes.
    TimeSignature? TimeSignature { get; }
}

public interface IKaraokeContentChord
{
    /// The name of the chord, or the number of a beat that counts in; none for a rest.
    string? Id { get; }

    float Position { get; }

    /// The scheduler makes a chord last until the next one.
    float Duration { get; set; }
}

/// Position and duration are shares of the bar.
public interface IKaraokeContentLyric
{
    string Text { get; }

    float Position { get; }

    float Duration { get; }
}
