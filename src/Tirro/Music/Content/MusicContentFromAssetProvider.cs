using System.Globalization;
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Analytics;

namespace Modules.Content.Music;

/// <summary>Loads the song catalog and its additions, with retries until that succeeds, and the files of single songs
/// on request.</summary>
public sealed class MusicContentFromAssetProvider(IMusicContentBackendConfiguration config) : IMusicContentProvider
{
    private volatile JsonNode? _songCatalog;
    private volatile JsonNode? _catalogOverlay;
    private volatile JsonNode? _songBlacklist;

    /// <summary>The path of the file with each song's bars, by the song's id. It is empty if there is no such
    /// file.</summary>
    private volatile Dictionary<string, string> _structureUrls = [];

    public JsonNode? SongCatalog => _songCatalog;

    public JsonNode? CatalogOverlay => _catalogOverlay;

    public JsonNode? SongBlacklist => _songBlacklist;

    /// <summary>Always null, since the catalog has its own categories.</summary>
    public JsonNode? GenreGroups => null;

    /// <summary>Loads the catalog and its additions. Never rejects.</summary>
    public Promise<MusicContentFromAssetProvider> Begin() => Reload().Then(() => this);

    public Promise Reload()
    {
        var relatedAssets = config.CatalogOverlayAssets ?? config.CatalogAssets;
        return Promise.All(
            Load("song catalog", new(config.CatalogAssets, config.SongCatalogPath), document =>
            {
                _structureUrls = ReadStructureUrls(document);
                _songCatalog = document;
                LogTimestamp(document);
            }),
            Load("song backlist", new(relatedAssets, config.BlacklistPath), document => _songBlacklist = document),
            Load(
                "catalog overlay", new(relatedAssets, config.CatalogOverlayPath),
                document => _catalogOverlay = document));
    }

    /// <summary>Returns the JSON text with a song's bars, also for songs that aren't offered in this country.</summary>
    public Promise<string> ContentForSong(string id) =>
        !_structureUrls.TryGetValue(id, out var path)
            ? Promise<string>.Rejected(new KeyNotFoundException("Song not found in catalog"))
            : path.Length == 0
            ? Promise<string>.Rejected(new KeyNotFoundException($"Song {id} has no structure."))
            : config.SongsGeneratedAssets.Text(path);

    public Promise<JsonNode> LoadPublishInfo(string file) =>
        config.SongsGeneratedAssets.Text(config.PublishInfoPath + file).Then(JsonNode.Parse);

    private static Dictionary<string, string> ReadStructureUrls(JsonNode catalog)
    {
        Dictionary<string, string> structures = [];
        foreach (var (id, song) in catalog["songs"].Items.SelectMany(static entry => entry.Members))
        {
            structures.TryAdd(id, song.Members
                .FirstOrDefault(static member => member.Key is "structureUrl" or "structureUrls").Value?.AsText ?? "");
        }

        return structures;
    }

    private static Promise Load(string name, AssetReference reference, Action<JsonNode> store) =>
        Extensions.PromiseRetryer(
            () => LoadOnce(name, reference, store).ProcessTask(),
            error => Log.Message($"Retrying {name} loading, {error}"));

    private static async Task LoadOnce(string name, AssetReference reference, Action<JsonNode> store)
    {
        var performance = Analytics.Performance("load_catalog_content");
        var document = await reference.Bytes();
        store(await Task.Run(() => JsonNode.Parse(document)).ProcessTask());
        var url = await reference.Url();
        performance.Realtime(
            new() { ["content_type"] = "json", ["content_id"] = name, ["content_uri"] = url.ToString() });
    }

    private static void LogTimestamp(JsonNode catalog)
    {
        try
        {
            var time = DateTime.UnixEpoch.AddMilliseconds(catalog["timestamp"].AsDouble);
            Log.Message("Song Catalog " + time.ToString(CultureInfo.CurrentCulture));
        }
        catch (Exception error)
        {
            Log.Error("Could not print catalog timestamp due to " + error.Message);
        }
    }
}
