namespace Backend;

/// <summary>The paths in a tree below which nodes have owners or special rules, such as "v1/users". There are few, and
/// they are kept in memory, since finding them takes long.</summary>
internal sealed class OwnedPaths(NodeStore nodes, string instance)
{
    private const int PageSize = 1000;

    /// <summary>How many paths are checked for nodes. If there are more, the node above them counts as
    /// restricted.</summary>
    private const int MaxChecked = 20;

    private SortedSet<string>? _known;

    /// <summary>The names with which such paths end.</summary>
    public required string[] Names { get; init; }

    public SortedSet<string> All => _known ??= Find();

    /// <summary>Whether any such path below the given one has nodes.</summary>
    public bool AnyBelow(ReadOnlySpan<string> path)
    {
        var at = NodePath.Join(path);
        var left = MaxChecked;
        foreach (var place in at.Length == 0 ? All : All.GetViewBetween(at + "/", at + "0"))
        {
            if (left-- == 0 || nodes.Has(instance, place.Split('/')))
                return true;
        }

        return false;
    }

    public bool IsNew(string[] path) => OwnedPathOf(path) is { } place && !All.Contains(place);

    /// <summary>Adds the paths that a write creates, here or on another server. None is removed, since a removal may be
    /// rolled back.</summary>
    public void OnWrite(NodeWrite write)
    {
        if (_known is null || write.Value is null)
            return;
        if (OwnedPathOf(write.Path) is { } place)
            _known.Add(place);
        else
            AddBelow(write.Path, write.Value);
    }

    /// <summary>Finds the paths anew at the next use, after writes were missed.</summary>
    public void Reset() => _known = null;

    private void AddBelow(string[] path, object value)
    {
        foreach (var (name, child) in Tree.Children(value))
        {
            if (Names.Contains(name))
                _known!.Add(NodePath.Join([.. path, name]));
            else if (child is not (string or long or bool or double))
                AddBelow([.. path, name], child);
        }
    }

    private string? OwnedPathOf(string[] path) =>
        Array.FindIndex(path, Names.Contains) is var last and >= 0 ? NodePath.Join(path.AsSpan(0, last + 1)) : null;

    /// <summary>Searches all nodes, but skips those below such a path.</summary>
    private SortedSet<string> Find()
    {
        SortedSet<string> found = new(StringComparer.Ordinal);
        for (string? after = ""; after is not null;)
        {
            var paths = nodes.PathsAfter(instance, after, PageSize);
            after = paths.Count == PageSize ? paths[^1] : null;
            foreach (var path in paths)
            {
                if (OwnedPathOf(path.Split('/')) is { } place)
                {
                    found.Add(place);
                    after = MapRow.End(place + "/");
                    break;
                }
            }
        }

        return found;
    }
}
