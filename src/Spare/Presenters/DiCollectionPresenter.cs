using Tamsil.DependencyInjection;

namespace Tamsil.Injection;

using Orvo.Core;

/// <summary>Shows a collection as a row of children, one for each key. A key keeps its child while it is in the
/// collection, wherever it moves, and the child reads and writes its own item.</summary>
public abstract partial class DiCollectionPresenter<TCollection, TEnumerationItem, TKey, TItem>
    : DiViewModelComponent<TCollection> where TKey : notnull
{
    private readonly Dictionary<TKey, SceneObject> _itemObjects = [];
    private readonly Dictionary<TKey, SceneObject> _itemObjectPool = [];
    private readonly Dictionary<TKey, ItemSource> _itemSources = [];

    /// <summary>Removed children are hidden, and come back with their key.</summary>
    public bool DeactivateAndReuseObjects { get; set; }

    public SceneEvent OnChildrenChanged { get; } = new();

    public IReadOnlyDictionary<TKey, SceneObject> ManagedObjects => _itemObjects;

    protected abstract IEnumerable<TEnumerationItem> Enumerate(TCollection items);

    protected abstract TKey KeyFor(TEnumerationItem item);

    /// <summary>What the child of this key shows.</summary>
    protected abstract TItem ItemFor(TCollection items, TKey key);

    /// <summary>The collection with another value in place of the child's.</summary>
    protected abstract TCollection UpdateCollection(TCollection items, TKey key, TItem newValue);

    /// <summary>The child is new, or shown again.</summary>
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
        // Only now are all in their places.
        foreach (var source in _itemSources.Values.ToArray())
            source.Tell();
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

    /// <summary>The collection as one child hears it. With thousands of them, one common list of handlers would be
    /// searched through whenever a child comes or goes.</summary>
    private sealed class ItemSource(IMutableObservable<TCollection> presenter) : IMutableObservable<TCollection>
    {
        public TCollection Value => presenter.Value;

        public Action<TCollection>? OnValueChanged { get; set; }

        public void Swap(Func<TCollection, TCollection> updateFunction) => presenter.Swap(updateFunction);

        public void Swap(Func<TCollection, TCollection> updateFunction, Action? completion) =>
            presenter.Swap(updateFunction, completion);

        public void Tell() => OnValueChanged.InvokeAll(Value);
    }
}
