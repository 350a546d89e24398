namespace Backend;

/// <summary>Decides who may read and write the nodes of a tree. Nodes below "users" and similar names belong to the uid
/// that follows; workflow graphs are read-only; song plays can only be counted up; all other nodes belong to every
/// signed-in user.</summary>
internal sealed class AccessRules(NodeStore nodes, string tree)
{
    private readonly OwnedPaths _ownedPaths = new(nodes, tree) { Names = NodeNames.Reserved };

    /// <summary>Throws if a name decides about the access to nodes, and so can't be used for anything else.</summary>
    public static void CheckNotReserved(string name)
    {
        NodePath.Check(name);
        if (NodeNames.Reserved.Contains(name))
            throw new CloudException(CloudError.InvalidArgument, $"\"{name}\" is a reserved name.");
    }

    public static CloudException CreateRefusedError(string[] path, string operation) =>
        new(
            CloudError.PermissionDenied,
            $"Permission denied: \"{NodePath.Join(path)}\" can't be {operation} from here.");

    /// <summary>All paths below which nodes may have owners.</summary>
    public string[] OwnedPaths => [.. _ownedPaths.All];

    /// <summary>Finds the paths of all nodes that belong to a user, without reading those of others.</summary>
    public IEnumerable<string[]> FindOwnedNodes(string uid) => FindOwnedNodes(uid, OwnedPaths);

    /// <param name="ownedPaths">Those of <see cref="OwnedPaths"/> to search.</param>
    public IEnumerable<string[]> FindOwnedNodes(string uid, IEnumerable<string> ownedPaths) =>
        from ownedPath in ownedPaths
        let names = ownedPath.Split('/')
        where names[^1] is not (NodeNames.WorkflowGraphs or NodeNames.TaskQueue or NodeNames.SongPlays)
        let userPath = (string[])[.. names, names[^1] == NodeNames.BeforePublicId ? NodeNames.PublicId(uid) : uid]
        where nodes.IsMap(tree, names) && nodes.Has(tree, userPath)
        select userPath;

    /// <summary>Must be called for each write, here or by another process, to keep the list of owned paths
    /// complete.</summary>
    public void OnWrite(NodeWrite write) => _ownedPaths.OnWrite(write);

    /// <summary>Rereads the list of owned paths at the next use, after writes were missed.</summary>
    public void Reset() => _ownedPaths.Reset();

    /// <summary>Reads the list of owned paths now, before calls would wait for it.</summary>
    public void Preload() => _ = _ownedPaths.All;

    /// <summary>Whether a write to this path would create the first node below a name like "users", which adds to the
    /// list of owned paths.</summary>
    public bool IsNewOwnedPath(string[] path) => _ownedPaths.IsNew(path);

    public bool MayRead(string? uid, string[] path) => Decide(uid, path, writes: false) ?? IsShared(path);

    /// <summary>Returns a check like <see cref="MayRead"/> for many calls in a row. It remembers which nodes belong to
    /// everybody, and what it has searched for that.</summary>
    public Func<string?, string[], bool> CreateReadCheck()
    {
        Dictionary<string, bool> sharedByPath = [];
        Dictionary<string, bool> searched = [];
        return (uid, path) =>
        {
            if (Decide(uid, path, writes: false) is { } decided)
                return decided;
            var key = NodePath.Join(path);
            return sharedByPath.TryGetValue(key, out var isShared) ? isShared
                : sharedByPath[key] = IsShared(path, searched);
        };
    }

    public bool MayWrite(string? uid, NodeWrite write)
    {
        if (Decide(uid, write.Path, writes: true) is not { } isAllowed)
            return IsShared(write.Path) && !HasReservedName(write.Value);
        if (!isAllowed)
            return false;
        if (NodeNames.IsSongPlay(write.Path))
            return IsIncrement(write);
        // A new task must name its own user.
        var isNewTask = write is { Path: [NodeNames.TaskQueue, _], Value: not null };
        return !isNewTask || Equals(Tree.At(write.Value, ["uid"]), uid);
    }

    private bool IsIncrement(NodeWrite write)
    {
        var below = write.Path.AsSpan(Array.IndexOf(write.Path, NodeNames.SongPlays) + 1);
        return nodes.TryRead(tree, write.Path, SongPlays.ValueCount, out var storedCount)
            && SongPlays.IsIncrement(below, storedCount, write.Value);
    }

    private bool IsShared(string[] path, Dictionary<string, bool>? searched = null) =>
        !_ownedPaths.AnyBelow(path, searched ?? []);

    /// <summary>Decides by the names in a path whether the access is allowed. Returns null if that depends on the nodes
    /// below it.</summary>
    private bool? Decide(string? uid, string[] path, bool writes)
    {
        // A task belongs to the user whom it names. The whole queue can't be read.
        if (path is [NodeNames.TaskQueue])
            return false;
        if (path is [NodeNames.TaskQueue, var task, ..])
        {
            return uid is not null && (!writes || path.Length == 2) &&
                (nodes.Read(tree, [NodeNames.TaskQueue, task, "uid"]) ?? uid).Equals(uid);
        }

        var index = Array.FindIndex(path, NodeNames.Reserved.Contains);
        if (index >= 0 && path[index] == NodeNames.WorkflowGraphs)
            return !writes;
        if (uid is null)
            return false;
        return index < 0 ? null : path[index] switch
        {
            NodeNames.SongPlays => true,
            // Only the one at the root is a queue.
            NodeNames.TaskQueue => false,
            NodeNames.BeforePublicId => path.ElementAtOrDefault(index + 1) == NodeNames.PublicId(uid),
            _ => path.ElementAtOrDefault(index + 1) == uid,
        };
    }

    private static bool HasReservedName(object? value) =>
        Tree.Children(value).Any(
            static child => NodeNames.Reserved.Contains(child.Key) || HasReservedName(child.Value));
}
