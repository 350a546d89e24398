namespace Modules.Content.Music;

using Promise = Orvo.Core.Promise;

/// <summary>The documents that tell of the songs.</summary>
public interface IMusicContentProvider
{
    JsonNode? SongCatalog { get; }

    /// <summary>Tags that were given to songs later.</summary>
    JsonNode? CatalogOverlay { get; }

    /// <summary>Songs that were withdrawn.</summary>
    JsonNode? SongBlacklist { get; }

    JsonNode? GenreGroups { get; }

    /// <summary>Fetches the documents again. Never rejects.</summary>
    Promise Reload();

    /// <summary>The text that a song's structure is read from.</summary>
    Promise<string> ContentForSong(string id);

    Promise<JsonNode> LoadPublishInfo(string file);
}
