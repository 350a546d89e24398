namespace Tamsil.Firebase;

/// <summary>The changes of a node that the cloud hasn't confirmed yet: a value for each path, null to remove
/// it.</summary>
internal sealed class PendingUpdates
{
    private static readonly IAssocable<string, object?> EmptyMap = PersistentTrie<string, object?>.Empty();

    /// <summary>The values by path, in the order of the changes, since one path may lie below another.</summary>
    private readonly OrderedDictionary<string, (object? Value, int Version)> _values = [];

    public bool IsEmpty => _values.Count == 0;

    /// <summary>Incremented by each change.</summary>
    public int Version { get; private set; }

    public KeyValuePair<string, object?>[] Copy() =>
        [.. _values.Select(static change => KeyValuePair.Create(change.Key, change.Value.Value))];

    /// <summary>Adds the differences between two values. Of maps only changed entries are written.</summary>
    public void CollectUpdates(string path, object? before, object? after)
    {
        if (after is IAssocable<string, object?> map)
        {
            foreach (var (key, value) in map.Changes(before as IAssocable<string, object?> ?? EmptyMap))
                CollectUpdates($"{path}/{key}", (before as IAssocable<string, object?>)?.Get(key), value?.Value);
        }
        else if (!Equals(before, after))
        {
            Set(path, after);
        }
    }

    /// <summary>Removes the changes up to this <see cref="Version"/>, which the cloud has stored. Later changes stay,
    /// even if a path has the same value again.</summary>
    public void Confirm(int version)
    {
        foreach (var (path, _) in _values.Where(change => change.Value.Version <= version).ToList())
            _values.Remove(path);
    }

    private void Set(string path, object? value)
    {
        foreach (var replaced in _values.Keys
            .Where(p => p == path || p.StartsWith(path + "/", StringComparison.Ordinal))
            .ToList())
        {
            _values.Remove(replaced);
        }

        _values[path] = (value, ++Version);
    }
}
