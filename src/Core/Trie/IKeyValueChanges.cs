namespace Orvo.Core;

/// <summary>A map for code that doesn't know its types.</summary>
public interface IKeyValueChanges
{
    Type TypeOfKey { get; }
    Type TypeOfValue { get; }

    /// <summary>Returns the differences from an older version, or all entries if that is null. Removed keys have the
    /// value <see cref="KeyValueChange.Deleted"/>.</summary>
    IEnumerable<KeyValuePair<object, object?>> Changes(IKeyValueChanges? other);
}
