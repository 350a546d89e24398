namespace Orvo.Core;

/// A keyed map for those who don't know its types.
public interface IKeyValueChanges
{
    Type TypeOfKey { get; }
    Type TypeOfValue { get; }

    /// What differs from an older version, or everything if there is none. A removed key comes with
    /// <see cref="KeyValueChange.Deleted"/>.
    IEnumerable<KeyValuePair<object, object?>> Changes(IKeyValueChanges? other);
}
