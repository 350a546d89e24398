namespace Orvo.Core;

/// <summary>A keyed map for those who don't know its types.</summary>
public interface IKeyValueChanges
{
    Type TypeOfKey { get; }
    Type TypeOfValue { get; }

    /// <summary>What differs from an older version, or everything if there is none. A removed key comes with
    /// <see cref="KeyValueChange.Deleted"/>.</summary>
    IEnumerable<KeyValuePair<object, object?>> Changes(IKeyValueChanges? other);
}
