using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Decides who may read and write the nodes of a tree. Nodes below "users" and similar names belong to the uid
/// that follows; workflow graphs are read-only; song plays can only be counted up; all other nodes belong to every
/// signed-in user.</summary>
internal sealed class AccessRules(NodeStore nodes, string tree)
{
    /// <summary>The names below which the next name is the uid of the owner.</summary>
    public static readonly string[] NamesBeforeUid = ["users", "attributes", "signal"];

    private const string WorkflowGraphs = "flows";
    private const string NameBeforePublicId = "user_ids";

    /// <summary>The names that decide about the access to all nodes below them. In a path, the first one
    /// counts.</summary>
    private static readonly string[] ReservedNames =
        [.. NamesBeforeUid, NameBeforePublicId, WorkflowGraphs, Scheduler.QueueNode, SongPlays.NodeName];

    private readonly OwnedPaths _ownedPaths = new(nodes, tree) { Names = ReservedNames };

    /// <summary>Returns the id that other users may know. The uid stays secret.</summary>
    public static string PublicId(string uid) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(uid)));

    /// <summary>Returns the uid of a node's owner; null if it belongs to no user.</summary>
    public static string? FindOwner(string[] path)
    {
        var index = Array.FindIndex(path, ReservedNames.Contains);
        return index >= 0 && NamesBeforeUid.Contains(path[index]) ? path.ElementAtOrDefault(index + 1) : null;
    }

    /// <summary>Whether a path lies below "song_stats", where song plays are counted.</summary>
    public static bool IsSongPlay(string[] path) => Array.Find(path, ReservedNames.Contains) == SongPlays.NodeName;

    /// <summary>Throws if a name decides about the access to nodes, and so can't be used for anything else.</summary>
    public static void CheckNotReserved(string name)
    {
        NodePath.Check(name);
        if (ReservedNames.Contains(name))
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
        where names[^1] is not (WorkflowGraphs or Scheduler.QueueNode or SongPlays.NodeName)
        let userPath = (string[])[.. names, names[^1] == NameBeforePublicId ? PublicId(uid) : uid]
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
        if (IsSongPlay(write.Path))
            return IsIncrement(write);
        // A new task must name its own user.
        var isNewTask = write is { Path: [Scheduler.QueueNode, _], Value: not null };
        return !isNewTask || Equals(Tree.At(write.Value, ["uid"]), uid);
    }

    private bool IsIncrement(NodeWrite write)
    {
        var below = write.Path.AsSpan(Array.IndexOf(write.Path, SongPlays.NodeName) + 1);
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
        if (path is [Scheduler.QueueNode])
            return false;
        if (path is [Scheduler.QueueNode, var task, ..])
        {
            return uid is not null && (!writes || path.Length == 2) &&
                (nodes.Read(tree, [Scheduler.QueueNode, task, "uid"]) ?? uid).Equals(uid);
        }

        var index = Array.FindIndex(path, ReservedNames.Contains);
        if (index >= 0 && path[index] == WorkflowGraphs)
            return !writes;
        if (uid is null)
            return false;
        return index < 0 ? null : path[index] switch
        {
            SongPlays.NodeName => true,
            // Only the one at the root is a queue.
            Scheduler.QueueNode => false,
            NameBeforePublicId => path.ElementAtOrDefault(index + 1) == PublicId(uid),
            _ => path.ElementAtOrDefault(index + 1) == uid,
        };
    }

    private static bool HasReservedName(object? value) =>
        Tree.Children(value).Any(static child => ReservedNames.Contains(child.Key) || HasReservedName(child.Value));
}
