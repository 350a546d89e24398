using System.Diagnostics.Contracts;
using Orvo.Core.Immutable;

namespace Orvo.Core;

/// <summary>An immutable map. Changes return a new map, or the same if nothing is different.</summary>
public interface IAssocable<TKey, TValue> : IReadOnlyDictionary<TKey, TValue>, IKeyValueChanges
{
    /// <summary>Adds an entry, or replaces it.</summary>
    [Pure]
    IAssocable<TKey, TValue> Assoc(TKey key, TValue value);

    /// <summary>Removes an entry, if there is one.</summary>
    [Pure]
    IAssocable<TKey, TValue> Dissoc(TKey key);

    /// <summary>Returns the entry, or null if there is none.</summary>
    [Pure]
    KeyValuePair<TKey, TValue>? FindValue(TKey key);

    /// <summary>Returns the keys that differ from an older version, with their current value, or null if they were
    /// removed.</summary>
    [Pure]
    IEnumerable<KeyValuePair<TKey, Ref<TValue>?>> Changes(IAssocable<TKey, TValue> other);
}
