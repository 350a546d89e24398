namespace Tirro.Songs;

/// <summary>Counts how often songs are played.</summary>
public interface ISongPlayStatistics
{
    Task CountSongPlay(string songId);

    /// <summary>Reads how popular each song is, by its id.</summary>
    Task<IReadOnlyDictionary<string, double>> GetWeights();
}

/// <summary>The statistics of the page on which songs are played.</summary>
public abstract class SongPlayStatisticsBehaviour : Behaviour, ISongPlayStatistics
{
    public abstract Task CountSongPlay(string songId);

    public abstract Task<IReadOnlyDictionary<string, double>> GetWeights();
}
