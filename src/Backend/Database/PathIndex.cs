namespace Backend;

/// <summary>Things that stand at paths, found by any path that touches theirs.</summary>
internal sealed class PathIndex<T>
{
    private readonly Dictionary<string, PathIndex<T>> _below = [];

    /// <summary>All devices may listen to one node, and leave it together.</summary>
    private readonly HashSet<T> _here = [];

    private bool IsEmpty => _below.Count == 0 && _here.Count == 0;

    public IEnumerable<T> All => _here.Concat(_below.Values.SelectMany(static b => b.All));

    public void Add(ReadOnlySpan<string> path, T thing)
    {
        if (path.IsEmpty)
        {
            _here.Add(thing);
            return;
        }

        if (!_below.TryGetValue(path[0], out var below))
            _below[path[0]] = below = new();
        below.Add(path[1..], thing);
    }

    public void Remove(ReadOnlySpan<string> path, T thing)
    {
        if (path.IsEmpty)
        {
            _here.Remove(thing);
        }
        else if (_below.TryGetValue(path[0], out var below))
        {
            below.Remove(path[1..], thing);
            if (below.IsEmpty)
                _below.Remove(path[0]);
        }
    }

    /// <summary>What stands at the path, above it or below it.</summary>
    public IEnumerable<T> Touching(IEnumerable<string> path)
    {
        var at = this;
        foreach (var name in path)
        {
            foreach (var thing in at._here)
                yield return thing;
            if (!at._below.TryGetValue(name, out at))
                yield break;
        }

        foreach (var thing in at.All)
            yield return thing;
    }
}
