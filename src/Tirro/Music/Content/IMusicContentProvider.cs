namespace Modules.Content.Music;

using Promise = Orvo.Core.Promise;

/// The documents that tell of the songs.
public interface IMusicContentProvider
{
    JsonNode? SongCatalog { get; }

    /// Tags that were given to songs later.
    JsonNode? CatalogOverlay { get; }

    /// Songs that were withdrawn.
    JsonNode? SongBlacklist { get; }

    JsonNode? GenreGroups { get; }

    /// Fetches the documents again. Never rejects.
    Promise Reload();

    /// The text that a song's structure is read from.
    Promise<string> ContentForSong(string id);

    Promise<JsonNode> LoadPublishInfo(string file);
}
