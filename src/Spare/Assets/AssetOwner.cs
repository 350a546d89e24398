/*
 * Passes requests on to another provider, but Intern keeps the promises of textures and sprites by
 * path, until Clear, which Dispose also calls, has their textures destroyed and empties the table.
 */
namespace Orvo.Remoting.Storage;

/// <summary>Loads each image once, and destroys downloaded ones when they are no longer needed.</summary>
public sealed class AssetOwner(IAssetProvider source) : IAssetProvider, IDisposable
{
    private readonly Dictionary<string, Promise<object>> _ownedAssets = [];

    public Promise<byte[]> Bytes(string path) => source.Bytes(path);

    public Promise<Stream> StreamBytes(string path, string? etag = null) => source.StreamBytes(path, etag);

    public Promise<Texture> Texture(string path) => Intern(path, source.Texture);

    public Promise<Sprite> Sprite(string path) => Intern(path, source.Sprite);

    public Promise<string> Text(string path) => source.Text(path);

    public Promise<JsonNode> Json(string path) => source.Json(path);

    public Promise<Uri> Url(string path) => source.Url(path);

    /// <summary>Destroys all images. Those that are still loading are destroyed when they arrive.</summary>
    public void Clear()
    {
        foreach (var asset in _ownedAssets.Values)
            asset.Then(static owned => Destroy(owned as Texture ?? (owned as Sprite)?.Texture));
        // Promises still pending keep the callback added above, so forgetting them here only makes
        // the next request for a path load it anew.
        _ownedAssets.Clear();
    }

    public void Dispose() => Clear();

    private static void Destroy(Texture? texture)
    {
        // The pattern also rejects null, and leaves textures that weren't downloaded alone.
        if (texture is { IsDownloaded: true })
            texture.Destroy();
    }

    private Promise<T> Intern<T>(string path, Func<string, Promise<T>> getter) where T : class
    {
        if (_ownedAssets.TryGetValue(path, out var existing))
            return existing.Then(static asset => (T)asset);
        var loading = getter(path);
        // Stored before loading ends, so that a second request in the meantime shares this load.
        // As objects, textures and sprites fit in one dictionary.
        _ownedAssets[path] = loading.Then(static object (asset) => asset);
        return loading;
    }
}
