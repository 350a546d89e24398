using Orvo.Core.Extensions.Promise;

namespace Orvo.Remoting.Storage;

/// <summary>Content below an address that is still there without a network: what was read to its end stays in a folder
/// of the device. Used on the main thread.</summary>
public sealed partial class OfflineAssetProvider : UrlPrefixAssetProvider
{
    private readonly AssetCache _copies;
    private readonly TimeSpan _timeToLive;
    private readonly Strategy _strategy;
    private readonly TimeSpan _retryFetchInitialWait;
    private readonly int _retryCount;

    public enum Strategy
    {
        /// <summary>Asks the network, which may answer that the copy is still good. The copy serves when the network
        /// fails.</summary>
        NetworkThenCache,

        /// <summary>Asks the network only when the copy is too old.</summary>
        CacheThenNetwork,

        /// <summary>Whichever answers first.</summary>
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
        _copies = new(stableIdentifier, cacheSizeLimit, enableEtags);
        if (strategy != Strategy.NetworkOnly)
            _copies.PrepareCache(deleteExpired ? timeToLive : null);
    }

    /// <summary>Waits run as the frames do.</summary>
    private static TimeProvider Time => Stage.Running.Clock.Provider;

    /// <summary>The entity tags are the provider's own.</summary>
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
        var etag = _copies.ETagOf(url);
        Exception failure;
        try
        {
            return _copies.WriteToCacheDuringRead(url, await base.StreamBytesFromUrl(url, etag));
        }
        catch (Exception error)
        {
            failure = error;
        }

        try
        {
            return _copies.StreamFromCache(url);
        }
        catch (Exception missing)
        {
            switch (failure)
            {
                case NetworkResourceNotModifiedException when !string.IsNullOrEmpty(etag):
                    // The server speaks of a copy that the system has cleared away.
                    _copies.Remove(url);
                    return await StreamNetworkThenCache(url);
                case OperationCanceledException:
                    return await StreamBytesFromUrlWithRetry(url, etag, _retryCount - 1);
                default:
                    throw new AggregateException(failure, missing);
            }
        }
    }

    private async Task<Stream> StreamCacheThenNetwork(string url)
    {
        Exception missing;
        try
        {
            if (_copies.IsOlderThan(_timeToLive, url) && await Refresh(url) is { } fresh)
                return fresh;
            return _copies.StreamFromCache(url);
        }
        catch (Exception error)
        {
            missing = error;
        }

        try
        {
            return await StreamBytesFromUrlWithRetry(url, null, _retryCount);
        }
        catch (Exception failure)
        {
            throw new AggregateException(missing, failure);
        }
    }

    /// <summary>None where the copy is still good, or nothing better can be had.</summary>
    private async Task<Stream?> Refresh(string url)
    {
        try
        {
            var etag = _copies.ETagOf(url);
            return _copies.WriteToCacheDuringRead(url, await StreamBytesFromUrlWithRetry(url, etag, _retryCount));
        }
        catch (Exception error)
        {
            _copies.CacheLog($"{url} is not fetched anew: {error.Message}");
            return null;
        }
    }

    /// <summary>Only what took too long is tried again.</summary>
    private async Task<Stream> StreamBytesFromUrlWithRetry(string url, string? etag, int retries)
    {
        Backoff pauses = new(_retryFetchInitialWait.TotalSeconds);
        for (var i = -1; i < retries; i++)
        {
            try
            {
                return await base.StreamBytesFromUrl(url, etag);
            }
            catch (OperationCanceledException)
            {
                await Task.Delay(pauses.Next(), Time);
            }
        }

        throw new TimeoutException($"Fetching {url} timed out after {_retryCount} retries.");
    }
}
