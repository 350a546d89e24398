namespace Modules.Content.Music;

/// <summary>Provides the JSON files about songs: the catalog and its additions, which are loaded once, and one for
/// each song.</summary>
public interface IMusicContentProvider
{
    JsonNode? SongCatalog { get; }

    /// <summary>Additional tags for songs in the catalog.</summary>
    JsonNode? CatalogOverlay { get; }

    /// <summary>The songs that are no longer offered.</summary>
    JsonNode? SongBlacklist { get; }

    JsonNode? GenreGroups { get; }

    /// <summary>Loads the catalog and its additions again, until that succeeds. Never rejects.</summary>
    Promise Reload();

    /// <summary>Returns the JSON text with a song's bars, which <see cref="SongStructure"/> parses.</summary>
    Promise<string> ContentForSong(string id);

    /// <summary>Loads a file with the authors and rights of a song.</summary>
    Promise<JsonNode> LoadPublishInfo(string file);
}
