namespace Orvo.UI.Visual;

/// <summary>The base of collections for a <see cref="ScrollList"/>. It keeps the last released item, because a
/// scrolling list soon needs another one.</summary>
public abstract class BasicScrollListCollection : BasicObject, IScrollListCollection
{
    private IScrollListItem? _cachedItem;

    public Action<IScrollListCollection>? OnCollectionChanged { get; set; }

    public abstract int Count { get; }

    public abstract int TypeForPosition(int position);

    public abstract float HeightForPosition(int position);

    public abstract IScrollListItem ItemForPosition(int position);

    public abstract void RenderItem(IScrollListItem item, int position);

    public virtual void ReleaseItem(IScrollListItem item) => CacheItem(item);

    /// <summary>Returns the kept item if it has this type, or null.</summary>
    protected IScrollListItem? CachedItemForType(int type)
    {
        if (_cachedItem is not { } item || item.Type != type)
            return null;
        _cachedItem = null;
        // It may have been destroyed together with its list.
        if (!item.Transform.Exists)
            return null;
        item.Transform.Object.Active = true;
        return item;
    }

    protected virtual void CacheItem(IScrollListItem item)
    {
        if (_cachedItem is { } previous)
            DestroyItem(previous);
        _cachedItem = item;
        item.Transform.Object.Active = false;
    }

    protected abstract void DestroyItem(IScrollListItem item);
}
