/*
 * Serves bytes, streams, text, JSON and sprites from embedded assets or from an
 * OfflineAssetProvider that is built on first use. Each override gives ApplyPriority two ways to
 * the same content, a lookup by id and the base method, along with the priority for texts or for
 * images, which decides whether the embedded asset comes first or only replaces a failed request.
 */
using System.Text;

namespace Orvo.Remoting.Storage;

/// <summary>Provides one kind of content as configured: from which URL, for how long cached files are valid, and what
/// is packed with the app.</summary>
public sealed class OfflineAssetProviderObject : AssetProviderObject
{
    private OfflineAssetProvider? _provider;

    /// <summary>The name of the cache. Another name starts a new, empty cache.</summary>
    public required string Name { get; init; }

    public required string UriPrefix { get; init; }

    public int CacheByteSizeLimit { get; init; } = 1_000_000;

    /// <summary>
    /// CacheThenNetwork asks the server again for files older than this. With DeleteExpiredFiles,
    /// it is also the age limit given to the cache when it is prepared.
    /// </summary>
    public int TimeToLiveHours { get; init; } = 72;

    public OfflineAssetProvider.Strategy Strategy { get; init; } = OfflineAssetProvider.Strategy.NetworkThenCache;

    public bool StoreAndSendEtags { get; init; } = true;

    public bool DeleteExpiredFiles { get; init; }

    /// <summary>
    /// Counts repeats after timeouts only. With 2, CacheThenNetwork makes up to three attempts.
    /// NetworkThenCache does too if the cache can't help, since its first request counts as one of
    /// them. Race and NetworkOnly ignore this number.
    /// </summary>
    public int NumNetworkFetchRetries { get; init; }

    public float NetworkFetchRetryInitialWaitSeconds { get; init; } = 1;

    public EmbeddedAssetPriority EmbeddedTextPriority { get; init; }

    public IReadOnlyList<EmbeddedTextAsset> EmbeddedTextAssets { get; init; } = [];

    public EmbeddedAssetPriority EmbeddedImagePriority { get; init; }

    /// <summary>
    /// Searched at each request, so a list that is set later still takes effect.
    /// </summary>
    public IReadOnlyList<EmbeddedImageAsset> EmbeddedImageAssets { get; set; } = [];

    public override IAssetProvider Provider => _provider ??= new(
        Name, UriPrefix, Strategy, CacheByteSizeLimit, TimeSpan.FromHours(TimeToLiveHours), DeleteExpiredFiles,
        automaticallyDecompressGz: true, StoreAndSendEtags, TimeSpan.FromSeconds(NetworkFetchRetryInitialWaitSeconds),
        NumNetworkFetchRetries);

    public override Promise<byte[]> Bytes(string path) => ApplyPriority(
        path, id => FindText(id) is { } text ? Encoding.UTF8.GetBytes(text) : null, base.Bytes, EmbeddedTextPriority);

    public override Promise<Stream> StreamBytes(string path, string? etag = null) => ApplyPriority<Stream>(
        path, id => FindText(id) is { } text ? new MemoryStream(Encoding.UTF8.GetBytes(text)) : null,
        full => base.StreamBytes(full, etag), EmbeddedTextPriority);

    public override Promise<string> Text(string path) => ApplyPriority(path, FindText, base.Text, EmbeddedTextPriority);

    public override Promise<JsonNode> Json(string path) => ApplyPriority(
        path, id => FindText(id) is { } text ? JsonNode.Parse(text) : null, base.Json, EmbeddedTextPriority);

    public override Promise<Sprite> Sprite(string path) => ApplyPriority(
        path, id => EmbeddedImageAssets.FirstOrDefault(a => a.id == id && a.asset is not null)?.asset, base.Sprite,
        EmbeddedImagePriority);

    /// <summary>Returns the embedded content or the provided one, depending on which comes first.</summary>
    private static Promise<T> ApplyPriority<T>(
        string path, Func<string, T?> embedded, Func<string, Promise<T>> provided, EmbeddedAssetPriority priority)
        where T : class
    {
        // Only the embedded lookup uses the shortened id. The provider gets the full path, whose
        // query may matter to the server.
        var id = StripQueryAndAnchor(path);
        // If nothing is embedded under the id, the fallback passes on the provider's own error.
        return priority == EmbeddedAssetPriority.Fallback
            ? provided(path).Catch(error => embedded(id) ?? throw error)
            : Promise<string>.Resolved(id).Then(embedded).Then(
                asset => asset is null ? provided(path) : Promise<T>.Resolved(asset));
    }

    /// <summary>
    /// Turns "faq.json?v=2#top" into "faq.json".
    /// </summary>
    private static string StripQueryAndAnchor(string url) => url.Split('?', '#')[0];

    /// <summary>
    /// Skips entries without an asset, so a later one with the same id can still match. The text is
    /// produced anew by each call.
    /// </summary>
    private string? FindText(string id) =>
        EmbeddedTextAssets.FirstOrDefault(a => a.id == id && a.asset is not null)?.asset?.Invoke();
}
