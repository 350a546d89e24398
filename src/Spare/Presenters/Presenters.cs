namespace Tamsil.Injection;

/// <summary>Shows an immutable map, with a child for each pair. A child that sets a pair without a value removes its
/// key.</summary>
public class DiAssociativePresenter<TKey, TValue>
    : DiCollectionPresenter<IAssocable<TKey, TValue>, KeyValuePair<TKey, TValue>, TKey, KeyValuePair<TKey, TValue>>
    where TKey : notnull
{
    protected override IEnumerable<KeyValuePair<TKey, TValue>> Enumerate(IAssocable<TKey, TValue> items) => items;

    protected override TKey KeyFor(KeyValuePair<TKey, TValue> item) => item.Key;

    protected override KeyValuePair<TKey, TValue> ItemFor(IAssocable<TKey, TValue> items, TKey key) =>
        items.FindValue(key) ?? throw new KeyNotFoundException($"The collection has no \"{key}\" any more.");

    protected override IAssocable<TKey, TValue> UpdateCollection(
        IAssocable<TKey, TValue> items, TKey key, KeyValuePair<TKey, TValue> newValue) =>
        newValue.Value is { } value ? items.Assoc(key, value) : items.Dissoc(key);
}

/// <summary>Shows distinct values, each of which is its own key. If a child sets another value, it is replaced by that
/// value's child.</summary>
public class DiEnumerablePresenter<TValue> : DiCollectionPresenter<IEnumerable<TValue>, TValue, TValue, TValue>
    where TValue : notnull
{
    protected override IEnumerable<TValue> Enumerate(IEnumerable<TValue> items) => items;

    protected override TValue KeyFor(TValue item) => item;

    protected override TValue ItemFor(IEnumerable<TValue> items, TValue key) => key;

    protected override IEnumerable<TValue> UpdateCollection(
        IEnumerable<TValue> items, TValue key, TValue newValue) =>
        [.. items.Select(item => EqualityComparer<TValue>.Default.Equals(item, key) ? newValue : item)];
}

/// <summary>Shows values by their index. When they change, the children stay and show other values.</summary>
public class DiVectorPresenter<TValue>
    : DiCollectionPresenter<IEnumerable<TValue>, (TValue Value, int Index), int, TValue>
{
    protected override IEnumerable<(TValue Value, int Index)> Enumerate(IEnumerable<TValue> items) =>
        items.Select(static (value, index) => (value, index));

    protected override int KeyFor((TValue Value, int Index) item) => item.Index;

    protected override TValue ItemFor(IEnumerable<TValue> items, int key) =>
        items is null ? default! : items.ElementAtOrDefault(key)!;

    /// <summary>Returns the values with a new one at this index, or at the end if the index is larger.</summary>
    protected override IEnumerable<TValue> UpdateCollection(IEnumerable<TValue> items, int key, TValue newValue)
    {
        TValue[] values = [.. items ?? []];
        if (key >= values.Length)
            return [.. values, newValue];
        if (EqualityComparer<TValue>.Default.Equals(values[key], newValue))
            return items!;
        values[key] = newValue;
        return values;
    }
}
