using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Who may read and write which nodes of a tree. Below "users" and the like stands the uid whose nodes they
/// are, workflow graphs are only read, of songs the plays are counted, and the rest belongs to everybody who is signed
/// in.</summary>
internal sealed class Access(NodeStore nodes, string instance)
{
    /// <summary>Below these stands whose nodes they are.</summary>
    public static readonly string[] ByUid = ["users", "attributes", "signal"];

    private const string Graphs = "flows";
    private const string ByCommonId = "user_ids";
    private static readonly string[] Guarded = [.. ByUid, ByCommonId, Graphs, Scheduler.Queue, SongPlays.Name];

    private readonly OwnedPlaces _places = new(nodes, instance) { Names = Guarded };

    /// <summary>The id that a user may show to others.</summary>
    public static string CommonId(string uid) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(uid)));

    /// <summary>Whose node that is; none if it is no learner's.</summary>
    public static string? OwnerOf(string[] path) =>
        Array.FindIndex(path, static name => ByUid.Contains(name)) is var above and >= 0
            ? path.ElementAtOrDefault(above + 1)
            : null;

    /// <summary>Whether something there counts how often songs are played.</summary>
    public static bool IsPlay(string[] path) => Array.Find(path, Guarded.Contains) == SongPlays.Name;

    /// <summary>Names that decide whose a node is can't be chosen for anything else.</summary>
    public static void CheckFree(string name)
    {
        NodePath.Check(name);
        if (Guarded.Contains(name))
            throw new CloudException(CloudError.InvalidArgument, $"\"{name}\" has a meaning of its own here.");
    }

    /// <summary>All that belongs to a user. What others own is passed over, however much that is.</summary>
    public IEnumerable<string[]> OwnedBy(string uid) =>
        from place in _places.All
        let names = place.Split('/')
        where names[^1] is not (Graphs or Scheduler.Queue or SongPlays.Name)
        let own = (string[])[.. names, names[^1] == ByCommonId ? CommonId(uid) : uid]
        where nodes.Has(instance, own)
        select own;

    /// <summary>Somebody writes this, here or elsewhere.</summary>
    public void Learn(NodeWrite write) => _places.Learn(write);

    /// <summary>Others have written more than is told.</summary>
    public void LookAnew() => _places.Forget();

    /// <summary>Before others wait for it.</summary>
    public void LookAhead() => _ = _places.All;

    /// <summary>Nobody had nodes of their own there before.</summary>
    public bool IsNewPlace(string[] path) => _places.IsNew(path);

    public bool MayRead(string? uid, string[] path) => Decide(uid, path, writes: false) ?? IsCommon(path);

    /// <summary>For many who ask at the same moment: whether a node belongs to everybody is found out once.</summary>
    public Func<string?, string[], bool> NewReaders()
    {
        Dictionary<string, bool> common = [];
        return (uid, path) =>
        {
            if (Decide(uid, path, writes: false) is { } decided)
                return decided;
            var at = NodePath.Join(path);
            return common.TryGetValue(at, out var isCommon) ? isCommon : common[at] = IsCommon(path);
        };
    }

    public bool MayWrite(string? uid, NodeWrite write) => Decide(uid, write.Path, writes: true) is { } decided
        ? decided && (!IsPlay(write.Path) || IsOneMore(write)) && (write.Path is not [Scheduler.Queue, _] ||
            write.Value is null || Equals(Tree.At(write.Value, ["uid"]), uid))
        : IsCommon(write.Path) && !HoldsGuarded(write.Value);

    private bool IsOneMore(NodeWrite write) =>
        nodes.TryRead(instance, write.Path, SongPlays.Size, out var known) &&
        SongPlays.IsOneMore(write.Path.AsSpan(Array.IndexOf(write.Path, SongPlays.Name) + 1), known, write.Value);

    private bool IsCommon(string[] path) => !_places.AreBelow(path);

    /// <summary>None where only what is below can tell.</summary>
    private bool? Decide(string? uid, string[] path, bool writes)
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
            else if (path[i] == SongPlays.Name)
                return uid is not null;
            else if (path[i] == ByCommonId)
                return uid is not null && path.ElementAtOrDefault(i + 1) == CommonId(uid);
            else if (ByUid.Contains(path[i]))
                return uid is not null && path.ElementAtOrDefault(i + 1) == uid;
        return uid is null ? false : null;
    }

    private static bool HoldsGuarded(object? value) =>
        Tree.Children(value).Any(static child => Guarded.Contains(child.Key) || HoldsGuarded(child.Value));
}
