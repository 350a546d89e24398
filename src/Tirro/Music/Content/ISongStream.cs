namespace Modules.Content.Music;

/// One recording of a song.
public interface ISongStream
{
    SongStreamVersion SongStreamVersion { get; }

    /// Against the song's own tempo.
    float Speed { get; }

    /// In beats a minute.
    int Tempo { get; }

    string Url { get; }

    /// Seconds before the song's clock begins.
    float Margin { get; }
}

public interface ISongStreamingOptions
{
    IReadOnlyList<ISongStream> Streams { get; }
}
