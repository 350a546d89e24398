namespace Tamsil.Firebase;

using Orvo.Core;

/// <summary>The changes of a node that the cloud hasn't confirmed yet: a value for each path, null to remove
/// it.</summary>
internal sealed class PendingUpdates
{
    private static readonly IAssocable<string, object?> EmptyMap = PersistentTrie<string, object?>.Empty();

    /// <summary>The values by path, in the order of the changes, since one path may lie below another.</summary>
    private readonly OrderedDictionary<string, object?> _values = [];

    public bool IsEmpty => _values.Count == 0;

    public KeyValuePair<string, object?>[] Copy() => [.. _values];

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

    /// <summary>Removes changes that were sent, unless they have changed again since.</summary>
    public void Confirm(IEnumerable<KeyValuePair<string, object?>> sent)
    {
        foreach (var (path, value) in sent)
        {
            if (_values.TryGetValue(path, out var current) && Equals(current, value))
                _values.Remove(path);
        }
    }

    private void Set(string path, object? value)
    {
        foreach (var replaced in _values.Keys
            .Where(p => p == path || p.StartsWith(path + "/", StringComparison.Ordinal))
            .ToList())
        {
            _values.Remove(replaced);
        }

        _values[path] = value;
    }
}
