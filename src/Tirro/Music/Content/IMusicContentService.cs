namespace Modules.Content.Music;

public interface IArtist : IExpandableContent<ISong>
{
    List<string> Tags { get; }
}

/// <summary>All that is known of the songs. It exists once their catalogue has been read.</summary>
public interface IMusicContentService
{
    Action<ISongCatalog>? OnCatalogChanged { get; set; }

    ISongCatalog? SongCatalog { get; }

    /// <summary>What the learner has played or kept may have left the catalogue since.</summary>
    bool IsOffered(string song) => SongCatalog?.Contains(song) == true;

    /// <exception cref="KeyNotFoundException">It is not offered.</exception>
    ISong SongForId(string id);

    IArtist ArtistForId(string id);

    ISongMusicAttributes MusicAttributesForSong(ISong song);

    /// <summary>Nothing, if nothing is known.</summary>
    Promise<ISongPublishInfo?> PublishInfoForSong(ISong song);

    Promise<SongStructure> GetSongStructure(ISong song);

    ISongStreamingOptions StreamingOptionsForSong(ISong song);

    string MainCategoryForSongId(string songId);

    List<ISong> SongsWithString(string? key);

    List<IArtist> ArtistsWithString(string? key);

    List<string> CategoriesForSongId(string songId, bool normalized);
}
