using Orvo.Persistence;

namespace Ostra.Cloud.Firebase;

/// <summary>A change of an entry, with its old and new value in the cloud's form. Null means that there is no
/// entry.</summary>
internal readonly record struct EntryChange(string Path, object? OldValue, object? Value);

/// <summary>Finds the changed entries of collections that grow for years, so that only these are written.</summary>
internal static class CollectionChanges
{
    /// <summary>The maximum number of changes that are written one by one. With more, the whole collection is
    /// written.</summary>
    private const int MaxChanges = 100;

    public static bool IsCollection(object? value) => value is IKeyValueChanges or IAppendableJson;

    /// <summary>The changed entries, or null if the whole collection has to be written.</summary>
    public static List<EntryChange>? Between(object? oldValue, object? newValue)
    {
        var changes = (oldValue, newValue) switch
        {
            (IKeyValueChanges older, IKeyValueChanges newer) when older.GetType() == newer.GetType() =>
                CompareMaps(older, newer),
            (IAppendableJson older, IAppendableJson newer) => newer.AddedSince(older)?.Select(
                static added => new EntryChange(
                    added.Path, CanonicalValue.Canonicalize(added.Before),
                    CanonicalValue.Canonicalize(added.Content))),
            _ => null,
        };
        return changes?.Take(MaxChanges + 1).ToList() is { Count: <= MaxChanges } fewChanges ? fewChanges : null;
    }

    /// <summary>Whether the cloud stores each entry under its current name, so that entries can be written one by one.
    /// Earlier versions used other names.</summary>
    /// <param name="stored">The collection in the cloud's form.</param>
    /// <param name="read">The collection that was read from it.</param>
    public static bool IsStoredByEntries(object? stored, object? read) => read is IAppendableJson
        || (read is IKeyValueChanges map && stored is IReadOnlyDictionary<string, object?> entries
            // Names used to begin with digits, and keys with slashes to be nested.
            && entries.All(entry => !char.IsAsciiDigit(entry.Key[0])
                && (map.TypeOfValue.IsAssignableTo(typeof(IJsonSerializable))
                    || entry.Value is not IReadOnlyDictionary<string, object?>)));

    private static IEnumerable<EntryChange> CompareMaps(IKeyValueChanges older, IKeyValueChanges newer)
    {
        var oldEntries = older.Changes(newer).Take(MaxChanges + 1).ToDictionary();
        return newer.Changes(older).Select(change => new EntryChange(
            CanonicalValue.ToNodeName(PersistenceModelBase.SerializeToString(change.Key) ?? ""),
            Content(oldEntries.GetValueOrDefault(change.Key)), Content(change.Value)));

        static object? Content(object? value) =>
            ReferenceEquals(value, KeyValueChange.Deleted) ? null : CanonicalValue.Canonicalize(value);
    }
}
