namespace Orvo.Core.Container;

/// <summary>Lends items that are expensive to create.</summary>
public interface IObjectPool<T>
{
    T Rent();
    void Return(T item);
    void Clear();
}

/// <summary>A thread-safe pool of idle items, up to a limit. Subclasses create the items, and handle when they are
/// rented and returned.</summary>
public abstract class ObjectPool<T> : IObjectPool<T>
{
    private readonly Stack<T> _pool = new();
    private readonly uint _maxSize;

    protected ObjectPool(uint maxSize) => _maxSize = maxSize;

    /// <summary>The number of idle items.</summary>
    public int ItemsCount
    {
        get
        {
            lock (_pool)
                return _pool.Count;
        }
    }

    /// <summary>Creates items in advance.</summary>
    public virtual void Allocate(int amount)
    {
        for (var i = 0; i < amount; i++)
            Return(CreatePoolItem());
    }

    public virtual T Rent()
    {
        lock (_pool)
        {
            var item = _pool.TryPop(out var idle) ? idle : CreatePoolItem();
            OnWillRent(item);
            return item;
        }
    }

    public virtual void Return(T item)
    {
        lock (_pool)
        {
            if (item is null)
                throw new ArgumentNullException(nameof(item), "The item cannot be null when returning to the pool.");
            if (_pool.Count >= (long)_maxSize)
                throw new InvalidOperationException("The pool has reached its limit, hence item is not returned.");
            OnWillReturn(item);
            _pool.Push(item);
        }
    }

    public virtual void Clear()
    {
        lock (_pool)
        {
            while (_pool.TryPop(out var item))
                OnClear(item);
        }
    }

    protected abstract T CreatePoolItem();

    protected virtual void OnWillRent(T item) { }

    protected virtual void OnWillReturn(T item) { }

    protected virtual void OnClear(T item) { }
}
