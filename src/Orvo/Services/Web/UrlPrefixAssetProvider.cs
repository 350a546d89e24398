/*
 * Joins a fixed prefix and a path into a URL and turns its content into bytes, text, JSON,
 * textures or sprites. These reads go through StreamBytesFromUrl, so a subclass that overrides it
 * changes them together, while Url skips it and downloads nothing. No separator is added between
 * prefix and path: "root/" and "a.json" fit, but "root" would give "roota.json".
 */
using System.IO.Compression;
using System.Text;
using Content.JsonStream;
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting.Storage;

namespace Orvo.Remoting;

/// <summary>Provides all content below a URL.</summary>
public class UrlPrefixAssetProvider(string uriPrefix, bool automaticallyDecompressGz = true) : IAssetProvider
{
    public override string ToString() => $"<{uriPrefix}>";

    public virtual Promise<byte[]> Bytes(string path) => FetchBytesFromUrl(uriPrefix + path, null);

    public virtual Promise<Stream> StreamBytes(string path, string? etag = null) =>
        StreamBytesFromUrl(uriPrefix + path, etag);

    public virtual Promise<Texture> Texture(string path) => Bytes(path).Then(bytes =>
    {
        var texture = Engine.Texture.Decode(bytes);
        texture.Name = path;
        texture.IsDownloaded = true;
        return texture;
    });

    public virtual Promise<Sprite> Sprite(string path) =>
        Texture(path).Then(texture => new Sprite(texture) { Name = path, Pivot = Vector2.Zero });

    public virtual Promise<string> Text(string path) => Bytes(path).Then(Encoding.UTF8.GetString);

    public virtual Promise<JsonNode> Json(string path) =>
        StreamBytesFromUrl(uriPrefix + path, null)
            .Then(static stream => JsonStream.ReadUtf8Async(stream).PromiseOnMainThread());

    public virtual Promise<Uri> Url(string path) =>
        NetworkResource.PerformPrefixReplacement(uriPrefix + path).Then(url => new Uri(url, UriKind.Absolute));

    /// <summary>
    /// The suffix is checked on the URL as requested, in exact case: "a.json.gz" is decompressed,
    /// but "a.json.GZ" and "a.json.gz?v=1" are passed on as received.
    /// </summary>
    public virtual Promise<Stream> StreamBytesFromUrl(string url, string? etag) =>
        NetworkResource.StreamBytes(url, etag).Then(stream =>
            automaticallyDecompressGz && url.EndsWith(".gz", StringComparison.Ordinal) ? Decompress(stream) : stream);

    private static Stream Decompress(Stream stream)
    {
        GZipStream decompressed = new(stream, CompressionMode.Decompress);
        // A GZipStream has no entity tag, so a nonempty one is wrapped around it again; otherwise
        // callers that test for IETag would lose it.
        return stream is NetworkResource.IETag { ETag.Length: > 0 } tagged
            ? new StreamWithEtag(decompressed, tagged.ETag)
            : decompressed;
    }

    private Promise<byte[]> FetchBytesFromUrl(string url, string? etag) =>
        StreamBytesFromUrl(url, etag).Then(stream => ReadAll(stream).PromiseOnMainThread());

    /// <summary>Reads the stream to its end. Only then does a cache store its file as complete.</summary>
    private protected static async Task<byte[]> ReadAll(Stream stream)
    {
        // Disposes the stream even if copying fails, which through the wrappers also closes the
        // source.
        await using (stream.ConfigureAwait(false))
        {
            MemoryStream bytes = new();
            await stream.CopyToAsync(bytes).ConfigureAwait(false);
            return bytes.ToArray();
        }
    }
}
