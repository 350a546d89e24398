namespace Modules.Content.Music;

/// <summary>A recording of a song.</summary>
public interface ISongStream
{
    SongStreamVersion SongStreamVersion { get; }

    /// <summary>The speed relative to the song's tempo.</summary>
    float Speed { get; }

    /// <summary>The tempo in beats per minute.</summary>
    int Tempo { get; }

    string Url { get; }

    /// <summary>The seconds before the song's first beat.</summary>
    float Margin { get; }
}

/// <summary>The recordings of a song, in several versions and speeds.</summary>
public interface ISongStreamingOptions
{
    IReadOnlyList<ISongStream> Streams { get; }
}
