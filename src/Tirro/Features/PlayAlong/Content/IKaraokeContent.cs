using Orvo.Music;

namespace Tirro.PlayAlong;

/// <summary>A song as the play-along page shows it, bar by bar. In the code, playing along is called karaoke.</summary>
public interface IKaraokeContent
{
    string SongId { get; }

    IReadOnlyList<IKaraokeContentSection> Sections { get; }

    ITransport Transport { get; }

    /// <summary>The song's original tempo, in beats a minute.</summary>
    float Tempo { get; }

    float BeatsPerMeasure { get; }

    TimeSignature TimeSignature { get; }

    /// <summary>The song's original tempo in per cent of itself: always 100, or 0 if it is unknown.</summary>
    int NormalizedTempo { get; }
}

/// <summary>A song that is played from a playlist.</summary>
public interface IPlaylistContent
{
    string PlaylistId { get; }

    int PositionInPlaylist { get; }
}

/// <summary>One bar of a song. Position and duration are in measures of the transport.</summary>
public interface IKaraokeContentSection
{
    float Position { get; }

    float Duration { get; }

    IReadOnlyList<IKaraokeContentChord> Chords { get; }

    IReadOnlyList<IKaraokeContentLyric> Lyrics { get; }

    /// <summary>The new time signature, if it changes in this bar.</summary>
    TimeSignature? TimeSignature { get; }
}

/// <summary>A chord or a rest. Position and duration are in measures of the transport.</summary>
public interface IKaraokeContentChord
{
    /// <summary>The name of the chord, or the number of a beat in the count-in. It is null for a rest.</summary>
    string? Id { get; }

    float Position { get; }

    /// <summary>The length in measures, which the scheduler extends up to the next chord.</summary>
    float Duration { get; set; }
}

/// <summary>A piece of a bar's text. Position and duration are fractions of the bar.</summary>
public interface IKaraokeContentLyric
{
    string Text { get; }

    float Position { get; }

    float Duration { get; }
}
