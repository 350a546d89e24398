namespace Backend;

/// <summary>The paths in a tree below which nodes have owners or special rules, such as "v1/users". There are few, and
/// they are kept in memory, since finding them takes long.</summary>
internal sealed class OwnedPaths(NodeStore nodes, string tree)
{
    private const int PageSize = 1000;

    /// <summary>How many paths are checked for nodes. If there are more, the node above them counts as
    /// restricted.</summary>
    private const int MaxCheckedPaths = 20;

    private SortedSet<string>? _paths;

    /// <summary>The names with which these paths end, such as "users".</summary>
    public required string[] Names { get; init; }

    public SortedSet<string> All => _paths ??= FindAll();

    /// <summary>Whether there are nodes with owners or special rules below a path.</summary>
    /// <param name="searched">Remembers for each owned path whether it has nodes.</param>
    public bool AnyBelow(ReadOnlySpan<string> path, Dictionary<string, bool> searched)
    {
        var joinedPath = NodePath.Join(path);
        var checksLeft = MaxCheckedPaths;
        // "0" follows "/", so this range has all paths below the node.
        foreach (var ownedPath in joinedPath.Length == 0 ? All : All.GetViewBetween(joinedPath + "/", joinedPath + "0"))
        {
            if (checksLeft == 0 || HasNodes(ownedPath))
                return true;
            checksLeft--;
        }

        return false;

        bool HasNodes(string ownedPath) => searched.TryGetValue(ownedPath, out var hasNodes) ? hasNodes
            : searched[ownedPath] = nodes.IsMap(tree, ownedPath.Split('/'));
    }

    public bool IsNew(string[] path) => OwnedPathOf(path) is { } ownedPath && !All.Contains(ownedPath);

    /// <summary>Adds the paths that a write creates, here or on another server. None is removed, since a removal may be
    /// rolled back.</summary>
    public void OnWrite(NodeWrite write)
    {
        if (_paths is null || write.Value is null)
            return;
        if (OwnedPathOf(write.Path) is { } ownedPath)
            _paths.Add(ownedPath);
        else
            AddBelow(write.Path, write.Value);
    }

    /// <summary>Finds the paths again at the next use, after writes were missed.</summary>
    public void Reset() => _paths = null;

    private void AddBelow(string[] path, object value)
    {
        foreach (var (name, child) in Tree.Children(value))
        {
            if (Names.Contains(name))
                _paths!.Add(NodePath.Join([.. path, name]));
            else if (child is not (string or long or bool or double))
                AddBelow([.. path, name], child);
        }
    }

    private string? OwnedPathOf(string[] path) =>
        Array.FindIndex(path, Names.Contains) is var index and >= 0 ? NodePath.Join(path.AsSpan(0, index + 1)) : null;

    /// <summary>Searches all nodes for these paths. Skips the nodes below a path that was found.</summary>
    private SortedSet<string> FindAll()
    {
        SortedSet<string> found = new(StringComparer.Ordinal);
        for (string? after = ""; after is not null;)
        {
            var paths = nodes.PathsAfter(tree, after, PageSize);
            after = paths.Count == PageSize ? paths[^1] : null;
            foreach (var path in paths)
            {
                if (OwnedPathOf(path.Split('/')) is { } ownedPath)
                {
                    found.Add(ownedPath);
                    after = MapRow.EndOfMap(ownedPath + "/");
                    break;
                }
            }
        }

        return found;
    }
}
