namespace Modules.Content.Music;

/// <summary>An artist, with their songs.</summary>
public interface IArtist : IExpandableContent<ISong>
{
    List<string> Tags { get; }
}

/// <summary>Provides everything about the songs. Available once the catalog is loaded.</summary>
public interface IMusicContentService
{
    Action<ISongCatalog>? OnCatalogChanged { get; set; }

    ISongCatalog? SongCatalog { get; }

    /// <summary>Whether a song is offered. Songs that the learner has played or saved may no longer be.</summary>
    bool IsOffered(string song) => SongCatalog?.Contains(song) == true;

    /// <exception cref="KeyNotFoundException">The song isn't offered.</exception>
    ISong SongForId(string id);

    IArtist ArtistForId(string id);

    ISongMusicAttributes MusicAttributesForSong(ISong song);

    /// <summary>Returns the authors and rights of a song, or null if unknown.</summary>
    Promise<ISongPublishInfo?> PublishInfoForSong(ISong song);

    Promise<SongStructure> GetSongStructure(ISong song);

    ISongStreamingOptions StreamingOptionsForSong(ISong song);

    /// <summary>Returns the title of the song's most important category, in lower case.</summary>
    string MainCategoryForSongId(string songId);

    /// <summary>Returns the songs whose titles contain a text.</summary>
    List<ISong> SongsWithString(string? key);

    /// <summary>Returns the artists whose names contain a text.</summary>
    List<IArtist> ArtistsWithString(string? key);

    /// <summary>Returns the tags of a song or, with <paramref name="normalized"/>, all their words in a uniform
    /// format.</summary>
    List<string> CategoriesForSongId(string songId, bool normalized);
}
