namespace Modules.Content.Music;

using Promise = Orvo.Core.Promise;

/// <summary>Provides the documents about the songs.</summary>
public interface IMusicContentProvider
{
    JsonNode? SongCatalog { get; }

    /// <summary>Additional tags for songs in the catalogue.</summary>
    JsonNode? CatalogOverlay { get; }

    /// <summary>The songs that are no longer offered.</summary>
    JsonNode? SongBlacklist { get; }

    JsonNode? GenreGroups { get; }

    /// <summary>Loads the documents again. Never rejects.</summary>
    Promise Reload();

    /// <summary>Returns the document with a song's structure.</summary>
    Promise<string> ContentForSong(string id);

    Promise<JsonNode> LoadPublishInfo(string file);
}
