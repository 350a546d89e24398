namespace Modules.Content.Music;

/// <summary>One recording of a song.</summary>
public interface ISongStream
{
    SongStreamVersion SongStreamVersion { get; }

    /// <summary>Against the song's own tempo.</summary>
    float Speed { get; }

    /// <summary>In beats a minute.</summary>
    int Tempo { get; }

    string Url { get; }

    /// <summary>Seconds before the song's clock begins.</summary>
    float Margin { get; }
}

public interface ISongStreamingOptions
{
    IReadOnlyList<ISongStream> Streams { get; }
}
