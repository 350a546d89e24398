using Tamsil.DependencyInjection;

namespace Tamsil.Injection;

/// <summary>Shows a child object for each key of a collection. A key keeps its child as long as it is in the
/// collection, wherever it moves. The child reads and changes its own item. Children are created by a factory from the
/// container or from a template, and have a container of their own with their item.</summary>
/// <typeparam name="TCollection">The model: a collection, which may be immutable.</typeparam>
/// <typeparam name="TEnumerationItem">What the collection enumerates, such as pairs of a key and a value.</typeparam>
/// <typeparam name="TKey">What tells the items apart.</typeparam>
/// <typeparam name="TItem">What a child shows and changes.</typeparam>
public abstract partial class DiCollectionPresenter<TCollection, TEnumerationItem, TKey, TItem>
    : DiViewModelComponent<TCollection> where TKey : notnull
{
    private readonly Dictionary<TKey, SceneObject> _itemObjects = [];
    /// <summary>The inactive children of removed keys.</summary>
    private readonly Dictionary<TKey, SceneObject> _itemObjectPool = [];
    private readonly Dictionary<TKey, ItemSource> _itemSources = [];

    /// <summary>Whether children of removed keys are deactivated, and reused if their key returns.</summary>
    public bool DeactivateAndReuseObjects { get; set; }

    public SceneEvent OnChildrenChanged { get; } = new();

    /// <summary>The children that are shown.</summary>
    public IReadOnlyDictionary<TKey, SceneObject> ManagedObjects => _itemObjects;

    protected abstract IEnumerable<TEnumerationItem> Enumerate(TCollection items);

    protected abstract TKey KeyFor(TEnumerationItem item);

    /// <summary>Returns the item of a key.</summary>
    protected abstract TItem ItemFor(TCollection items, TKey key);

    /// <summary>Returns the collection with a new value for a key.</summary>
    protected abstract TCollection UpdateCollection(TCollection items, TKey key, TItem newValue);

    /// <summary>Called when a child was created or is shown again.</summary>
    protected virtual void DidAddItem(TKey key, SceneObject child) { }

    protected virtual void RemoveItem(TKey key, SceneObject child)
    {
        if (DeactivateAndReuseObjects)
        {
            child.Active = false;
            _itemObjectPool[key] = child;
        }
        else
        {
            child.Destroy();
        }
    }

    protected override void ModelDidUpdate(TCollection newValue)
    {
        TKey[] keys = newValue is null ? [] : [.. Enumerate(newValue).Select(KeyFor)];
        RemoveAllBut([.. keys]);
        for (var i = 0; i < keys.Length; i++)
            Present(keys[i]).Index = i;
        base.ModelDidUpdate(newValue);
        // Notified last, when all children are in their places.
        foreach (var source in _itemSources.Values.ToArray())
            source.Notify();
        OnChildrenChanged.Raise();
    }

    private void RemoveAllBut(HashSet<TKey> keys)
    {
        foreach (var (key, child) in _itemObjects.Where(shown => !keys.Contains(shown.Key)).ToArray())
        {
            _itemObjects.Remove(key);
            RemoveItem(key, child);
            if (!_itemObjectPool.ContainsKey(key))
                _itemSources.Remove(key);
        }
    }

    private SceneObject Present(TKey key)
    {
        if (_itemObjects.TryGetValue(key, out var child))
            return child;
        if (_itemObjectPool.TryGetValue(key, out child))
            child.Active = true;
        else
            child = ConstructItemObject(key);
        _itemObjects.Add(key, child);
        DidAddItem(key, child);
        return child;
    }

    /// <summary>The collection as seen by one child. With a common list of handlers, thousands of children would make
    /// each subscription slow.</summary>
    private sealed class ItemSource(IMutableObservable<TCollection> presenter) : IMutableObservable<TCollection>
    {
        public TCollection Value => presenter.Value;

        public Action<TCollection>? OnValueChanged { get; set; }

        public void Swap(Func<TCollection, TCollection> updateFunction) => presenter.Swap(updateFunction);

        public void Swap(Func<TCollection, TCollection> updateFunction, Action? completion) =>
            presenter.Swap(updateFunction, completion);

        public void Notify() => OnValueChanged.InvokeAll(Value);
    }
}
