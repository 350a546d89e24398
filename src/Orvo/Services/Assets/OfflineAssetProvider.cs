using Orvo.Core.Extensions.Promise;

namespace Orvo.Remoting.Storage;

/// <summary>Provides content below a URL, also without a network: each file that was read to its end is cached on the
/// device. Used on the main thread.</summary>
public sealed partial class OfflineAssetProvider : UrlPrefixAssetProvider
{
    private readonly AssetCache _cache;
    private readonly TimeSpan _timeToLive;
    private readonly Strategy _strategy;
    private readonly TimeSpan _retryFetchInitialWait;
    private readonly int _retryCount;

    /// <summary>When content comes from the server, and when from the cache.</summary>
    public enum Strategy
    {
        /// <summary>Asks the server, which may answer that the cached file is still valid. The cache is used if that
        /// fails.</summary>
        NetworkThenCache,

        /// <summary>Asks the server only if the cached file is too old.</summary>
        CacheThenNetwork,

        /// <summary>Asks the server and the cache at once, and uses the first answer.</summary>
        Race,

        NetworkOnly,
    }

    public OfflineAssetProvider(
        string stableIdentifier, string uriPrefix, Strategy strategy, long cacheSizeLimit, TimeSpan timeToLive,
        bool deleteExpired, bool automaticallyDecompressGz, bool enableEtags,
        TimeSpan retryFetchInitialWait, int retryCount)
        : base(uriPrefix, automaticallyDecompressGz)
    {
        _strategy = strategy;
        _timeToLive = timeToLive;
        _retryFetchInitialWait = retryFetchInitialWait;
        _retryCount = retryCount;
        _cache = new(stableIdentifier, cacheSizeLimit, enableEtags);
        if (strategy != Strategy.NetworkOnly)
            _cache.PrepareCache(deleteExpired ? timeToLive : null);
    }

    /// <summary>The time of the frame clock, so that tests can control waits.</summary>
    private static TimeProvider Time => Stage.Running.Clock.Provider;

    /// <summary>Opens the content. The caller's entity tag isn't used, since the provider has its own.</summary>
    public override Promise<Stream> StreamBytesFromUrl(string url, string? etag) =>
        StreamBytesFromUrlAsync(url).PromiseOnMainThread();

    private Task<Stream> StreamBytesFromUrlAsync(string url) => _strategy switch
    {
        Strategy.NetworkThenCache => StreamNetworkThenCache(url),
        Strategy.CacheThenNetwork => StreamCacheThenNetwork(url),
        Strategy.Race => StreamRace(url),
        Strategy.NetworkOnly => base.StreamBytesFromUrl(url, null).GetTask(),
        _ => Task.FromException<Stream>(new ArgumentOutOfRangeException(nameof(_strategy), _strategy, null)),
    };

    private async Task<Stream> StreamNetworkThenCache(string url)
    {
        var etag = _cache.ETagOf(url);
        Exception networkError;
        try
        {
            return _cache.WriteToCacheDuringRead(url, await base.StreamBytesFromUrl(url, etag));
        }
        catch (Exception error)
        {
            networkError = error;
        }

        try
        {
            return _cache.StreamFromCache(url);
        }
        catch (Exception cacheError)
        {
            switch (networkError)
            {
                case NetworkResourceNotModifiedException when !string.IsNullOrEmpty(etag):
                    // The server refers to a cached file that the system has deleted.
                    _cache.Remove(url);
                    return await StreamNetworkThenCache(url);
                case OperationCanceledException:
                    // A timeout, which can be retried. The first attempt below is also a retry, so one less is left.
                    return await StreamBytesFromUrlWithRetry(url, etag, _retryCount - 1);
                default:
                    throw new AggregateException(networkError, cacheError);
            }
        }
    }

    private async Task<Stream> StreamCacheThenNetwork(string url)
    {
        Exception cacheError;
        try
        {
            if (_cache.IsOlderThan(_timeToLive, url) && await Refresh(url) is { } fresh)
                return fresh;
            return _cache.StreamFromCache(url);
        }
        catch (Exception error)
        {
            cacheError = error;
        }

        try
        {
            return await StreamBytesFromUrlWithRetry(url, null, _retryCount);
        }
        catch (Exception networkError)
        {
            throw new AggregateException(cacheError, networkError);
        }
    }

    /// <summary>Downloads a newer version. Returns null if the cached file is still valid, or the download
    /// fails.</summary>
    private async Task<Stream?> Refresh(string url)
    {
        try
        {
            var etag = _cache.ETagOf(url);
            return _cache.WriteToCacheDuringRead(url, await StreamBytesFromUrlWithRetry(url, etag, _retryCount));
        }
        catch (Exception error)
        {
            _cache.CacheLog($"{url} is not fetched anew: {error.Message}");
            return null;
        }
    }

    /// <summary>Opens the content, and retries after timeouts only.</summary>
    private async Task<Stream> StreamBytesFromUrlWithRetry(string url, string? etag, int retries)
    {
        Backoff backoff = new(_retryFetchInitialWait.TotalSeconds);
        // Starts at -1, because the first attempt isn't a retry.
        for (var i = -1; i < retries; i++)
        {
            try
            {
                return await base.StreamBytesFromUrl(url, etag);
            }
            catch (OperationCanceledException)
            {
                await Task.Delay(backoff.NextPause(), Time);
            }
        }

        throw new TimeoutException($"Fetching {url} timed out after {_retryCount} retries.");
    }
}
