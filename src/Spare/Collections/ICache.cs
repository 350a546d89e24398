namespace Orvo.Core.Container;

public interface ICache<T>
{
    /// <summary>Adds a value. The callback is called when the cache removes it.</summary>
    void Add(object key, T item, Action<object, T>? onItemExpired);

    void Remove(object key);
    T Get(object key);
    void Clear();
    bool Contains(object key);
}
