namespace Orvo.Core.Container;

/// <summary>Holds an item for each key that is in use. Released items are reused for other keys, the last one
/// first.</summary>
public sealed class Pool<K, V>(
    int capacity, Func<K, V> create, Action<K, V> activate, Action<K, V> deactivate, Action<V> destroy)
    where K : notnull
{
    private readonly Dictionary<K, V> _keyToActive = new(capacity);
    private readonly Stack<V> _inactive = new(capacity);

    /// <summary>The active items.</summary>
    public IReadOnlyCollection<V> Items => _keyToActive.Values;

    /// <summary>Returns the active item of a key. If there is none, a released one is reused, or a new one
    /// created.</summary>
    public V Get(K key)
    {
        if (_keyToActive.TryGetValue(key, out var active))
            return active;
        var item = _inactive.TryPop(out var waiting) ? waiting : create(key);
        _keyToActive.Add(key, item);
        activate(key, item);
        return item;
    }

    /// <summary>Releases the item of a key, so that it can be reused.</summary>
    public void Remove(K key)
    {
        var item = _keyToActive[key];
        deactivate(key, item);
        _inactive.Push(item);
        _keyToActive.Remove(key);
    }

    public bool Contains(K key) => _keyToActive.ContainsKey(key);

    /// <summary>Releases all active items.</summary>
    public void Clear()
    {
        foreach (var (key, item) in _keyToActive)
            deactivate(key, item);
        foreach (var item in _keyToActive.Values)
            _inactive.Push(item);
        _keyToActive.Clear();
    }

    /// <summary>Destroys the released items.</summary>
    public void Flush()
    {
        foreach (var item in _inactive)
            destroy(item);
        _inactive.Clear();
    }
}
