using Orvo.Persistence;

namespace Ostra.Cloud.Firebase;

using Orvo.Core;

/// <summary>An entry of a collection in the form that the cloud keeps; none where there is none.</summary>
internal readonly record struct EntryChange(string Path, object? Known, object? Value);

/// <summary>Collections grow over the years, and a change is about few of their entries.</summary>
internal static class CollectionChanges
{
    /// <summary>More are written as a whole, in one call.</summary>
    private const int MaxChanges = 100;

    public static bool IsCollection(object? value) => value is IKeyValueChanges or IAppendableJson;

    /// <summary>None if the collection is to be written as a whole.</summary>
    public static List<EntryChange>? Between(object? before, object? now)
    {
        var changes = (before, now) switch
        {
            (IKeyValueChanges older, IKeyValueChanges newer) when older.GetType() == newer.GetType() =>
                OfMap(older, newer),
            (IAppendableJson older, IAppendableJson newer) => newer.AddedSince(older)?.Select(
                static added => new EntryChange(
                    added.Path, CanonicalValue.Canonicalize(added.Before),
                    CanonicalValue.Canonicalize(added.Content))),
            _ => null,
        };
        return changes?.Take(MaxChanges + 1).ToList() is { Count: <= MaxChanges } few ? few : null;
    }

    /// <summary>Whether the cloud has each entry under the name that it would get now. Former versions had other
    /// names.</summary>
    public static bool IsStoredByEntries(object? stored, object? read) => read is IAppendableJson
        || read is IKeyValueChanges map && stored is IReadOnlyDictionary<string, object?> entries
            && entries.All(entry => !char.IsAsciiDigit(entry.Key[0])
                && (map.TypeOfValue.IsAssignableTo(typeof(IJsonSerializable))
                    || entry.Value is not IReadOnlyDictionary<string, object?>));

    private static IEnumerable<EntryChange> OfMap(IKeyValueChanges older, IKeyValueChanges newer)
    {
        var former = older.Changes(newer).Take(MaxChanges + 1).ToDictionary();
        return newer.Changes(older).Select(change => new EntryChange(
            CanonicalValue.ToName(PersistenceModelBase.SerializeToString(change.Key) ?? ""),
            Content(former.GetValueOrDefault(change.Key)), Content(change.Value)));

        static object? Content(object? value) =>
            ReferenceEquals(value, KeyValueChange.Deleted) ? null : CanonicalValue.Canonicalize(value);
    }
}
