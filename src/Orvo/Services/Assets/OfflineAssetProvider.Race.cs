using Orvo.Core.Extensions.Promise;

namespace Orvo.Remoting.Storage;

public sealed partial class OfflineAssetProvider
{
    /// <summary>Reads the cached file and downloads it at the same time. Returns what is ready first.</summary>
    private async Task<Stream> StreamRace(string url)
    {
        var etag = _cache.ETagOf(url);
        var request = base.StreamBytesFromUrl(url, etag).GetTask();
        var cached = Task.Run(() => ReadAll(_cache.StreamFromCache(url)));
        var network = ReadAll(request);
        RefreshAfterRace(url, cached, network, request).LogErrors();
        try
        {
            return new MemoryStream(await Race(cached, network));
        }
        catch (AggregateException) when (
            !string.IsNullOrEmpty(etag) && network.Exception?.InnerException is NetworkResourceNotModifiedException)
        {
            // The server refers to a cached file that the system has deleted.
            _cache.Remove(url);
            return await StreamRace(url);
        }
    }

    /// <summary>Returns the first successful result. Of several that are ready, the first in the list is
    /// used.</summary>
    private static async Task<byte[]> Race(params Task<byte[]>[] requests)
    {
        List<Task<byte[]>> pending = [.. requests];
        while (pending.Count > 0)
        {
            await Task.WhenAny(pending);
            var done = pending.First(r => r.IsCompleted);
            if (!done.IsFaulted)
                return await done;
            pending.Remove(done);
        }

        throw new AggregateException(requests.SelectMany(r => r.Exception?.InnerExceptions ?? []));
    }

    private static async Task<byte[]> ReadAll(Task<Stream> request) =>
        await ReadAll(await request.ConfigureAwait(false)).ConfigureAwait(false);

    /// <summary>Stores the downloaded file in the cache, even if the cached one was ready first.</summary>
    private async Task RefreshAfterRace(string url, Task<byte[]> cached, Task<byte[]> network, Task<Stream> request)
    {
        var cachedBytes = await ReadOrNull(cached).ConfigureAwait(false);
        var newBytes = await ReadOrNull(network).ConfigureAwait(false);
        if (newBytes is null)
            return;
        try
        {
            if (cachedBytes is not null && cachedBytes.AsSpan().SequenceEqual(newBytes))
                _cache.Renew(url);
            else
                _cache.WriteToCache(url, newBytes, (request.Result as NetworkResource.IETag)?.ETag);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            _cache.CacheLog($"{url} is not stored: {error.Message}");
        }
    }

    private static async Task<byte[]?> ReadOrNull(Task<byte[]> reading)
    {
        try
        {
            return await reading.ConfigureAwait(false);
        }
        catch (Exception)
        {
            // The error is thrown to the caller of the race.
            return null;
        }
    }
}
