namespace Orvo.Core;

/// <summary>Compares two versions of a map, for code that doesn't know the types of its keys and values.</summary>
public interface IKeyValueChanges
{
    Type TypeOfKey { get; }
    Type TypeOfValue { get; }

    /// <summary>Returns the differences from an older version, or all entries if that is null. Removed keys have the
    /// value <see cref="KeyValueChange.Deleted"/>.</summary>
    IEnumerable<KeyValuePair<object, object?>> Changes(IKeyValueChanges? other);
}
