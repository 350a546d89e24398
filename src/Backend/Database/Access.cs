using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Who may read and write which nodes. Below "users" and the like stands the uid whose nodes they are,
/// workflow graphs are only read, and the rest belongs to everybody who is signed in.</summary>
internal static class Access
{
    private const string Graphs = "flows";
    private const string ByCommonId = "user_ids";
    private static readonly string[] ByUid = ["users", "attributes", "signal"];
    private static readonly string[] Guarded = [.. ByUid, ByCommonId, Graphs, Scheduler.Queue];

    /// <summary>The id that a user may show to others.</summary>
    public static string CommonId(string uid) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(uid)));

    /// <summary>All that belongs to a user. What others own is passed over, however much that is.</summary>
    /// <param name="below">Where to look.</param>
    public static IEnumerable<string[]> OwnedBy(
        string uid, NodeStore nodes, string instance, params string[] below)
    {
        foreach (var name in nodes.Branches(instance, below))
            if (!Guarded.Contains(name))
                foreach (var owned in OwnedBy(uid, nodes, instance, [.. below, name]))
                    yield return owned;
            else if (name is not (Graphs or Scheduler.Queue) &&
                (string[])[.. below, name, name == ByCommonId ? CommonId(uid) : uid] is var own
                && nodes.Has(instance, own))
                yield return own;
    }

    /// <summary>Whose node that is; none if it is no learner's.</summary>
    public static string? OwnerOf(string[] path) =>
        Array.FindIndex(path, static name => ByUid.Contains(name)) is var above and >= 0
            ? path.ElementAtOrDefault(above + 1)
            : null;

    /// <summary>Names that decide whose a node is can't be chosen for anything else.</summary>
    public static void CheckFree(string name)
    {
        NodePath.Check(name);
        if (Guarded.Contains(name))
            throw new CloudException(CloudError.InvalidArgument, $"\"{name}\" has a meaning of its own here.");
    }

    public static bool MayRead(NodeStore nodes, string instance, string? uid, string[] path) =>
        Decide(nodes, instance, uid, path, writes: false) ?? IsCommon(nodes, instance, path);

    /// <summary>For many who ask at the same moment. To find out whether a node belongs to everybody takes a look at
    /// all that is in it, so that is done once.</summary>
    public static Func<string?, string[], bool> ReadersOf(NodeStore nodes, string instance)
    {
        Dictionary<string, bool> common = [];
        return (uid, path) =>
        {
            if (Decide(nodes, instance, uid, path, writes: false) is { } decided)
                return decided;
            var at = NodePath.Join(path);
            return common.TryGetValue(at, out var isCommon)
                ? isCommon
                : common[at] = IsCommon(nodes, instance, path);
        };
    }

    public static bool MayWrite(NodeStore nodes, string instance, string? uid, NodeWrite write) =>
        Decide(nodes, instance, uid, write.Path, writes: true) is { } decided
            ? decided && (write.Path is not [Scheduler.Queue, _] || write.Value is null ||
                Equals(Tree.At(write.Value, ["uid"]), uid))
            : IsCommon(nodes, instance, write.Path) && !HoldsGuarded(write.Value);

    private static bool IsCommon(NodeStore nodes, string instance, string[] path) =>
        !nodes.MayHave(instance, path, Guarded);

    /// <summary>None where only what is below can tell.</summary>
    private static bool? Decide(NodeStore nodes, string instance, string? uid, string[] path, bool writes)
    {
        // A task acts for the user whom it names. Together they are nobody's.
        if (path is [Scheduler.Queue])
            return false;
        if (path is [Scheduler.Queue, var task, ..])
            return uid is not null && (!writes || path.Length == 2) &&
                (nodes.Read(instance, [Scheduler.Queue, task, "uid"]) ?? uid).Equals(uid);
        for (var i = 0; i < path.Length; i++)
            if (path[i] == Graphs)
                return !writes;
            else if (path[i] == ByCommonId)
                return uid is not null && path.ElementAtOrDefault(i + 1) == CommonId(uid);
            else if (ByUid.Contains(path[i]))
                return uid is not null && path.ElementAtOrDefault(i + 1) == uid;
        return uid is null ? false : null;
    }

    private static bool HoldsGuarded(object? value) =>
        Tree.Children(value).Any(static child => Guarded.Contains(child.Key) || HoldsGuarded(child.Value));
}
