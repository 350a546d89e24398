using Orvo.Core.Container;

namespace Orvo.AssetManagement;

/// <summary>Provides assets of one type by any key. The interface without a type parameter loads files by their
/// paths.</summary>
public interface IAssetProvider<T>
{
    Promise<T> Get(object key);

    /// <summary>Whether the asset is known to exist. If false, only loading it can tell.</summary>
    bool Contains(object key);
}

/// <summary>Keeps the most recently used assets in memory.</summary>
public sealed class CachedAssetProvider<T> : IAssetProvider<T>
{
    private readonly ICache<T> _cache;

    public CachedAssetProvider() => _cache = new Cache<T>();

    public CachedAssetProvider(int maxSize, IAssetProvider<T> assetProvider)
    {
        _cache = new Cache<T> { MaxSize = maxSize };
        Provider = assetProvider;
    }

    /// <summary>The source of assets that aren't cached.</summary>
    public IAssetProvider<T>? Provider { get; set; }

    /// <summary>Called with each asset that the cache removes, and its key.</summary>
    public Action<object, T>? OnItemExpired { get; set; }

    public bool Contains(object key) => _cache.Contains(key) || Provider?.Contains(key) == true;

    public Promise<T> Get(object key)
    {
        if (_cache.Contains(key))
            return Promise<T>.Resolved(_cache.Get(key));
        return Provider?.Get(key).Then(item =>
        {
            _cache.Add(key, item, OnItemExpired);
            return item;
        }) ?? Promise<T>.Rejected(
            new KeyNotFoundException($"The key {key} is not present in cache and no provider is specified."));
    }
}
