/*
 * Asks for compressed responses and hands callers plain bodies. SendAsync passes the request to
 * the inner handler and, if the answer is gzip or deflate, swaps its content for one built by
 * DecompressAsync, which has BufferAsync read the body to its end. Such a request therefore
 * completes only after the whole body has arrived, even if the caller wanted just the headers
 * first.
 */
using System.IO.Compression;
using System.Net.Http.Headers;

namespace Backend;

/// <summary>Requests compressed bodies and decompresses them on pool threads. Unlike the built-in decompression, it
/// keeps the length known.</summary>
internal sealed class DecompressionHandler(HttpMessageHandler inner, DownloadLimit downloads) : DelegatingHandler(inner)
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

        var response = await base.SendAsync(request, cancellation).ConfigureAwait(false);
        var encoding = response.Content.Headers.ContentEncoding.LastOrDefault();
        // A HEAD response has no body to decompress, so its headers stay as received.
        if (encoding is "gzip" or "deflate" && request.Method != HttpMethod.Head)
            response.Content = await DecompressAsync(response, encoding, cancellation);
        return response;
    }

    private async Task<HttpContent> DecompressAsync(
        HttpResponseMessage response, string encoding, CancellationToken cancellation)
    {
        await using var compressed = await response.Content.ReadAsStreamAsync(cancellation);
        // In HTTP, "deflate" means the zlib format, which a DeflateStream can't read.
        await using var decompressed = downloads.Watch(encoding == "gzip"
            ? new GZipStream(compressed, CompressionMode.Decompress)
            : new ZLibStream(compressed, CompressionMode.Decompress));
        StreamContent content = new(await BufferAsync(decompressed, cancellation));
        foreach (var (name, values) in response.Content.Headers)
        {
            // Both describe the compressed body: 1,000 bytes that unpack to 5,000 would still be
            // announced as 1,000.
            if (name is not ("Content-Encoding" or "Content-Length"))
                content.Headers.TryAddWithoutValidation(name, values);
        }

        return content;
    }

    private static async Task<ChunkedStream> BufferAsync(Stream decompressed, CancellationToken cancellation)
    {
        ChunkedStream body = new();
        try
        {
            await decompressed.CopyToAsync(body, cancellation);
            return body;
        }
        catch
        {
            // On success the returned content owns the buffer; after a failed or cancelled copy
            // nobody else would dispose it.
            await body.DisposeAsync();
            throw;
        }
    }
}
