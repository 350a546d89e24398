namespace Modules.Content.Music;

/// The documents that tell of the songs.
public interface IMusicContentProvider
{
    JsonNode? SongCatalog { get; }

    /// Tags that were given to songs later.
    JsonNode? CatalogOverlay { get; }

    /// Songs that were withdrawn.
    JsonNode? SongBlacklist { get; }

    JsonNode? GenreGroups { get; }

    /// The text that a song's structure is read from.
    Promise<string> ContentForSong(string id);

    Promise<JsonNode> LoadPublishInfo(string file);
}
