using System.Diagnostics.Contracts;
using Orvo.Core.Immutable;

namespace Orvo.Core;

/// <summary>An immutable map. Changes return a new map, or the same if nothing is different.</summary>
public interface IAssocable<TKey, TValue> : IReadOnlyDictionary<TKey, TValue>, IKeyValueChanges
{
    [Pure]
    IAssocable<TKey, TValue> Assoc(TKey key, TValue value);

    [Pure]
    IAssocable<TKey, TValue> Dissoc(TKey key);

    [Pure]
    KeyValuePair<TKey, TValue>? FindValue(TKey key);

    /// <summary>Returns the keys that differ from an older version, with their current value, or null if they were
    /// removed.</summary>
    [Pure]
    IEnumerable<KeyValuePair<TKey, Ref<TValue>?>> Changes(IAssocable<TKey, TValue> other);
}
