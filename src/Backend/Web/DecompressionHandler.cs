/*
 * Offers gzip and deflate to the server and swaps a body packed in either for its plain bytes.
 * SendAsync passes such a response to DecompressAsync, which has BufferAsync unpack it to the end
 * before the response is returned. An error while reading or unpacking therefore fails the send
 * itself, not a later read of the content.
 */
using System.IO.Compression;
using System.Net.Http.Headers;

namespace Backend;

/// <summary>Requests compressed bodies and decompresses them on pool threads. Unlike the built-in decompression, it
/// keeps the length known.</summary>
internal sealed class DecompressionHandler(HttpMessageHandler inner, DownloadLimit arrivals) : DelegatingHandler(inner)
{
    /// <summary>The largest allowed body, in bytes, since a small compressed one can decompress to any size.</summary>
    public const int MaxBody = 256 << 20;

    protected override async Task<HttpResponseMessage> SendAsync(
        HttpRequestMessage request, CancellationToken cancellation)
    {
        if (request.Headers.AcceptEncoding.Count == 0)
        {
            request.Headers.AcceptEncoding.Add(new StringWithQualityHeaderValue("gzip"));
            request.Headers.AcceptEncoding.Add(new StringWithQualityHeaderValue("deflate"));
        }

        // Without ConfigureAwait(false), the unpacking below could resume on the caller's
        // synchronization context and hold up its thread.
        var response = await base.SendAsync(request, cancellation).ConfigureAwait(false);
        var packing = response.Content.Headers.ContentEncoding.LastOrDefault();
        // The answer to a HEAD request names an encoding but has no body to unpack, so its headers
        // stay as they came.
        if (packing is "gzip" or "deflate" && request.Method != HttpMethod.Head)
            response.Content = await DecompressAsync(response, packing, cancellation);
        return response;
    }

    private async Task<HttpContent> DecompressAsync(
        HttpResponseMessage response, string packing, CancellationToken cancellation)
    {
        await using var packed = await response.Content.ReadAsStreamAsync(cancellation);
        // In HTTP, "deflate" means the zlib format, which DeflateStream can't read.
        await using var unpacking = arrivals.Watch(packing == "gzip"
            ? new GZipStream(packed, CompressionMode.Decompress)
            : new ZLibStream(packed, CompressionMode.Decompress));
        StreamContent content = new(await BufferAsync(unpacking, cancellation));
        foreach (var (name, values) in response.Content.Headers)
        {
            // Both describe the packed bytes: a reader would unpack again or expect the wrong
            // length.
            if (name is not ("Content-Encoding" or "Content-Length"))
                content.Headers.TryAddWithoutValidation(name, values);
        }

        return content;
    }

    private static async Task<ChunkedStream> BufferAsync(Stream unpacking, CancellationToken cancellation)
    {
        ChunkedStream body = new();
        try
        {
            await unpacking.CopyToAsync(body, cancellation);
            return body;
        }
        catch
        {
            // On success the returned content needs the buffer open; after a failure nobody else
            // holds it.
            await body.DisposeAsync();
            throw;
        }
    }
}
