using System.Diagnostics.Contracts;
using Orvo.Core.Immutable;

namespace Orvo.Core;

/// <summary>An immutable map. Changing it gives another one, or the very same if nothing changes.</summary>
public interface IAssocable<TKey, TValue> : IReadOnlyDictionary<TKey, TValue>, IKeyValueChanges
{
    [Pure]
    IAssocable<TKey, TValue> Assoc(TKey key, TValue value);

    [Pure]
    IAssocable<TKey, TValue> Dissoc(TKey key);

    [Pure]
    KeyValuePair<TKey, TValue>? FindValue(TKey key);

    /// <summary>The keys that differ from an older version: with the present value, or with none if the key was
    /// removed.</summary>
    [Pure]
    IEnumerable<KeyValuePair<TKey, Ref<TValue>?>> Changes(IAssocable<TKey, TValue> other);
}
