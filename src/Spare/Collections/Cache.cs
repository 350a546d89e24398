/*
 * Keeps items in one dictionary with the time of their last use, which Add and Get take from the
 * clock and Contains leaves alone. Add and the MaxSize setter start the cleanup. Remove and Clear
 * call the callbacks too, not just the cleanup.
 */
namespace Orvo.Core.Container;

/// <summary>Caches values by key. If there are too many, those that were not used for the longest time are removed
/// until 70 % of the maximum remain, and their callbacks are called.</summary>
public sealed class Cache<T>(TimeProvider time) : ICache<T>
{
    public const float FillRatio = 0.7f;

    private readonly Dictionary<object, Item> _items = [];
    private int _maxSize = 100;

    private sealed class Item(T value, Action<object, T>? onItemExpired)
    {
        public T Value => value;
        public DateTimeOffset LastUse { get; set; }
        public void Expire(object key) => onItemExpired?.Invoke(key, value);
    }

    public Cache() : this(TimeProvider.System) { }

    public int Count => _items.Count;

    public int MaxSize
    {
        get => _maxSize;
        set
        {
            _maxSize = value;
            // This trims to the fill count even if the new maximum isn't exceeded: with 80 items,
            // setting 100 removes 10.
            MaintainFillRatio();
        }
    }

    /// <summary>The number of values that remain after a cleanup.</summary>
    public int MaxFillCount => (int)MathF.Round(_maxSize * FillRatio);

    public void Add(object key, T item, Action<object, T>? onItemExpired)
    {
        _items[key] = new Item(item, onItemExpired) { LastUse = time.GetUtcNow() };
        // With a maximum of 100, the 101st item starts a cleanup that removes 31.
        if (Count > MaxSize)
            MaintainFillRatio();
    }

    public T Get(object key)
    {
        var item = FindItem(key);
        item.LastUse = time.GetUtcNow();
        return item.Value;
    }

    public void Remove(object key)
    {
        FindItem(key).Expire(key);
        _items.Remove(key);
    }

    public void Clear()
    {
        // A callback mustn't add a new key to this cache, because that would make the enumeration
        // throw.
        foreach (var (key, item) in _items)
            item.Expire(key);
        _items.Clear();
    }

    public bool Contains(object key) => _items.ContainsKey(key);

    private Item FindItem(object key)
    {
        var found = _items.TryGetValue(key, out var item);
        Contract.Assert(found, $"Key '{key}' not found in cache.");
        return item!;
    }

    private void MaintainFillRatio()
    {
        if (Count <= MaxFillCount)
            return;
        // The list is complete before the first callback runs, so removing items doesn't disturb
        // the loop.
        foreach (var (key, item) in _items.OrderByDescending(pair => pair.Value.LastUse).Skip(MaxFillCount).ToList())
        {
            item.Expire(key);
            _items.Remove(key);
        }
    }
}
