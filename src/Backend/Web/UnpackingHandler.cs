/*
 * Offers gzip and deflate to the server when the caller has named no encodings, then replaces a
 * packed body with its unpacked bytes. The whole body is held in memory, so its length is known
 * before the caller reads it.
 */
using System.IO.Compression;
using System.Net.Http.Headers;

namespace Backend;

/// Accepts packed bodies and unpacks them; their length is known afterwards too.
internal sealed class UnpackingHandler(HttpMessageHandler inner) : DelegatingHandler(inner)
{
    protected override async Task<HttpResponseMessage> SendAsync(
        HttpRequestMessage request, CancellationToken cancellation)
    {
        if (request.Headers.AcceptEncoding.Count == 0)
        {
            request.Headers.AcceptEncoding.Add(new StringWithQualityHeaderValue("gzip"));
            request.Headers.AcceptEncoding.Add(new StringWithQualityHeaderValue("deflate"));
        }

        var response = await base.SendAsync(request, cancellation);
        // A HEAD response has headers but no body, so there is nothing to unpack even if an
        // encoding is named.
        var packing = response.Content.Headers.ContentEncoding.LastOrDefault();
        if (packing is not ("gzip" or "deflate") || request.Method == HttpMethod.Head)
            return response;
        await using var packed = await response.Content.ReadAsStreamAsync(cancellation);
        // In HTTP, "deflate" means data in a zlib wrapper, which a plain DeflateStream would not
        // read.
        await using Stream unpacking = packing == "gzip"
            ? new GZipStream(packed, CompressionMode.Decompress)
            : new ZLibStream(packed, CompressionMode.Decompress);
        MemoryStream body = new();
        await unpacking.CopyToAsync(body, cancellation);
        ByteArrayContent content = new(body.ToArray());
        // These two headers describe the packed bytes. The new content works out its own length.
        foreach (var (name, values) in response.Content.Headers)
            if (name is not ("Content-Encoding" or "Content-Length"))
                content.Headers.TryAddWithoutValidation(name, values);
        response.Content = content;
        return response;
    }
}
