using System.Globalization;
using System.Net;
using System.Net.Http.Headers;
using System.Net.NetworkInformation;
using Orvo.Core.Extensions.Promise;

namespace Orvo.Remoting;

public static partial class NetworkResource
{
    /// <summary>Opens a web address. Throws `NetworkResourceNotModifiedException` if the caller's copy is still
    /// valid.</summary>
    public static async Task<StreamWithEtag> StreamBytesAsync(string url, string? ifNoneMatch)
    {
        if (url.StartsWith(StreamingAssetsScheme, StringComparison.Ordinal))
            return OpenFile(PackagedPath(url), url, ifNoneMatch);
        if (url.StartsWith(FileScheme, StringComparison.Ordinal))
            return OpenFile(url[FileScheme.Length..], url, ifNoneMatch);
        using HttpRequestMessage request = new(HttpMethod.Get, url);
        if (!string.IsNullOrEmpty(ifNoneMatch))
            request.Headers.IfNoneMatch.Add(EntityTagHeaderValue.Parse(ifNoneMatch));
        using CancellationTokenSource end = new(ResponseTimeout);
        using var response = await Http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, end.Token)
            .ConfigureAwait(false);
        if (response.StatusCode == HttpStatusCode.NotModified)
            throw new NetworkResourceNotModifiedException(url, ifNoneMatch ?? "");
        if (!response.IsSuccessStatusCode)
            throw new NetworkInformationException((int)response.StatusCode) { Data = { ["url"] = url } };
        var body = await ReadWhole(response.Content, url, end).ConfigureAwait(false);
        return new StreamWithEtag(body, response.Headers.ETag?.Tag ?? "");
    }

    /// <summary>Reads the whole content into memory. Its length is needed to check that a cached file is
    /// complete.</summary>
    private static async Task<Stream> ReadWhole(HttpContent content, string url, CancellationTokenSource end)
    {
        var announced = content.Headers.ContentLength;
        ReceivedBody body = new(Http.MaxResponseContentBufferSize, end);
        try
        {
            end.CancelAfter(RequestTimeout);
            await content.CopyToAsync(body, end.Token).ConfigureAwait(false);
            // A connection can end early without an error.
            return announced is null || announced == body.Length
                ? body
                : throw new HttpIOException(
                    HttpRequestError.ResponseEnded, $"{url} ended after {body.Length} of {announced} bytes.");
        }
        catch
        {
            await body.DisposeAsync().ConfigureAwait(false);
            throw;
        }
    }

    /// <summary>Downloads a file in a routine. The address isn't replaced, no app headers are sent, and the download
    /// isn't counted.</summary>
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
        var written = File.GetLastWriteTimeUtc(path).ToString("O", CultureInfo.InvariantCulture);
        var etag = $"W/\"{written}\"";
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
        using CancellationTokenSource end = new(timeout);
        using HttpRequestMessage request = new(HttpMethod.Head, url);
        using var response = await Http.SendAsync(request, end.Token).ConfigureAwait(false);
        return response.Headers;
    }

    /// <summary>Collects the received data. A large file can take any time, as long as data keep coming.</summary>
    private sealed class ReceivedBody(long limit, CancellationTokenSource end) : ChunkedStream
    {
        public override void Write(ReadOnlySpan<byte> bytes)
        {
            if (Length + bytes.Length > limit)
                throw new IOException($"The answer is larger than {limit} bytes.");
            base.Write(bytes);
            end.CancelAfter(RequestTimeout);
        }
    }
}

/// <summary>Thrown instead of an answer if the caller's copy, named by its entity tag, is still valid.</summary>
public sealed class NetworkResourceNotModifiedException(string url, string etag)
    : Exception("Resource has entity tag " + etag)
{
    public string Url => url;

    public string ETag => etag;
}
