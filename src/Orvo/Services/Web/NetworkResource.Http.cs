using System.Globalization;
using System.Net;
using System.Net.Http.Headers;
using System.Net.NetworkInformation;
using Orvo.Core.Extensions.Promise;

namespace Orvo.Remoting;

public static partial class NetworkResource
{
    /// <summary>Downloads from the web, or opens a file.</summary>
    /// <param name="url">The URL, which can be a web address, or that of a file or of packaged content.</param>
    /// <param name="ifNoneMatch">The entity tag of the caller's copy, or null.</param>
    /// <exception cref="NetworkResourceNotModifiedException">The caller's copy is still valid.</exception>
    public static async Task<StreamWithEtag> StreamBytesAsync(string url, string? ifNoneMatch)
    {
        if (url.StartsWith(StreamingAssetsScheme, StringComparison.Ordinal))
            return OpenFile(PackagedPath(url), url, ifNoneMatch);
        if (url.StartsWith(FileScheme, StringComparison.Ordinal))
            return OpenFile(url[FileScheme.Length..], url, ifNoneMatch);
        using HttpRequestMessage request = new(HttpMethod.Get, url);
        if (!string.IsNullOrEmpty(ifNoneMatch))
            request.Headers.IfNoneMatch.Add(EntityTagHeaderValue.Parse(ifNoneMatch));
        using CancellationTokenSource cancellation = new(ResponseTimeout);
        using var response = await Http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, cancellation.Token)
            .ConfigureAwait(false);
        if (response.StatusCode == HttpStatusCode.NotModified)
            throw new NetworkResourceNotModifiedException(url, ifNoneMatch ?? "");
        if (!response.IsSuccessStatusCode)
            throw new NetworkInformationException((int)response.StatusCode) { Data = { ["url"] = url } };
        var body = await ReadWhole(response.Content, url, cancellation).ConfigureAwait(false);
        return new StreamWithEtag(body, response.Headers.ETag?.Tag ?? "");
    }

    /// <summary>Reads the whole content into memory. Its length is needed to check that a cached file is
    /// complete.</summary>
    private static async Task<Stream> ReadWhole(HttpContent content, string url, CancellationTokenSource cancellation)
    {
        var announcedLength = content.Headers.ContentLength;
        ReceivedBody body = new(Http.MaxResponseContentBufferSize, cancellation);
        try
        {
            cancellation.CancelAfter(RequestTimeout);
            await content.CopyToAsync(body, cancellation.Token).ConfigureAwait(false);
            // A connection can end early without an error.
            return announcedLength is null || announcedLength == body.Length
                ? body
                : throw new HttpIOException(
                    HttpRequestError.ResponseEnded, $"{url} ended after {body.Length} of {announcedLength} bytes.");
        }
        catch
        {
            await body.DisposeAsync().ConfigureAwait(false);
            throw;
        }
    }

    /// <summary>Downloads a file in a routine. Unlike <see cref="DownloadBytes"/>, it never uses a staging server,
    /// sends no headers about the app, and isn't counted.</summary>
    public static IEnumerator<Wait> DownloadCoroutine(string uri, Promise<byte[]> response, int timeoutSeconds = 0)
    {
        using var client = CreateClient(timeoutSeconds >= 1 ? TimeSpan.FromSeconds(timeoutSeconds) : RequestTimeout);
        var download = client.GetByteArrayAsync(uri).PromiseOnMainThread();
        yield return Wait.For(download);
        if (download.Error is { } error)
            response.Reject(new FileNotFoundException($"{uri} {error.Message}", error));
        else
            response.Resolve(download.Value);
    }

    private static StreamWithEtag OpenFile(string path, string url, string? ifNoneMatch)
    {
        var lastWriteTime = File.GetLastWriteTimeUtc(path).ToString("O", CultureInfo.InvariantCulture);
        var etag = $"W/\"{lastWriteTime}\"";
        if (etag == ifNoneMatch)
            throw new NetworkResourceNotModifiedException(url, ifNoneMatch);
        return new StreamWithEtag(File.OpenRead(path), etag);
    }

    private static async Task<byte[]> DownloadHttpBytesAsync(string url, int timeoutSeconds)
    {
        using CancellationTokenSource timeout = new();
        if (timeoutSeconds >= 1)
            timeout.CancelAfter(TimeSpan.FromSeconds(timeoutSeconds));
        using var response = await Http.GetAsync(url, timeout.Token).ConfigureAwait(false);
        if (!response.IsSuccessStatusCode)
            throw new HttpRequestException($"{response.StatusCode} while fetching {url}: {response.ReasonPhrase}");
        return await response.Content.ReadAsByteArrayAsync(timeout.Token).ConfigureAwait(false);
    }

    private static async Task<HttpResponseHeaders> FetchHeaders(string url, TimeSpan timeout)
    {
        using CancellationTokenSource cancellation = new(timeout);
        using HttpRequestMessage request = new(HttpMethod.Head, url);
        using var response = await Http.SendAsync(request, cancellation.Token).ConfigureAwait(false);
        return response.Headers;
    }

    /// <summary>Collects the received data, and restarts the timeout whenever some arrive, so that a large file can
    /// take any time.</summary>
    private sealed class ReceivedBody(long limit, CancellationTokenSource cancellation) : ChunkedStream
    {
        public override void Write(ReadOnlySpan<byte> bytes)
        {
            if (Length + bytes.Length > limit)
                throw new IOException($"The answer is larger than {limit} bytes.");
            base.Write(bytes);
            cancellation.CancelAfter(RequestTimeout);
        }
    }
}

/// <summary>Thrown if the server has no newer content than the caller's copy, which has this entity tag.</summary>
public sealed class NetworkResourceNotModifiedException(string url, string etag)
    : Exception("Resource has entity tag " + etag)
{
    public string Url => url;

    public string ETag => etag;
}
