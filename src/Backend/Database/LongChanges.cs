namespace Backend;

/// <summary>Changes of thousands of nodes, made in parts for which others can wait. Whoever may not make all of such a
/// change makes nothing of it; and where a server ends in the middle, the device comes again with all of
/// it.</summary>
internal sealed class LongChanges(NodeTree tree, NodeStore nodes, CloudOptions options)
{
    private const int MostAtOnce = 50;
    private const int MostValues = 1000;

    /// <summary>Characters of one part.</summary>
    private const int Piece = 16 << 10;

    /// <summary>Names that lead to somebody's nodes, such as "v1/users/UID".</summary>
    private const int ToOwner = 3;
    private const int MostKnown = 10_000;

    /// <summary>How many values were written in such places since they were small. To ask the database before each
    /// write would take as long as the write.</summary>
    private readonly Dictionary<string, int> _small = [];

    /// <summary>Whether others would wait too long for a change that has to be made in one piece.</summary>
    public bool IsLong(IReadOnlyCollection<NodeWrite> writes) => writes.Count > MostAtOnce ||
        writes.Sum(static write => TreeSize.Of(write.Value).Values) > MostValues ||
        AreLarge(writes.Select(static write => write.Path));

    /// <summary>Somebody has written this, here or at another server.</summary>
    public void Hear(NodeWrite write)
    {
        if (write.Value is null)
            return;
        if (write.Path.Length < ToOwner)
            _small.Clear();
        else if (PlaceOf(write.Path) is var place && _small.TryGetValue(place, out var written))
            _small[place] = written + TreeSize.Of(write.Value).Values;
    }

    /// <summary>More was written than is told.</summary>
    public void HearAnew() => _small.Clear();

    /// <summary>None if others can wait for it.</summary>
    public IEnumerable<Action>? OfWrite(Caller caller, CallData call) =>
        NodeWrite.FromData(call["writes"]) is var writes && IsLong(writes)
            ? Check(caller, writes).Concat(Store(writes, caller.Uid))
            : null;

    /// <summary>The node that has to be as the caller knows it changes last: until then the device may come again with
    /// all of it.</summary>
    public IEnumerable<Action>? OfReplace(Caller caller, CallData call)
    {
        var (path, known, uid) = (NodePath.Split(call.Text("path")), call["known"], caller.Uid);
        var writes = NodeWrite.FromData(call["writes"]).ToLookup(write => NodePath.Touch(write.Path, path));
        List<NodeWrite> first = [.. writes[false]], last = [.. writes[true]];
        return !IsLong([.. first, .. last]) || IsLong(last) || !IsAsKnown() ? null
            : Check(caller, [.. first, .. last]).Concat(Store(first, uid)).Append(() =>
            {
                if (!IsAsKnown())
                    throw new LaterException("Somebody else has changed the same at the same moment.");
                tree.Store(last, uid);
            });

        bool IsAsKnown()
        {
            tree.CheckRead(caller, path);
            return nodes.TryRead(tree.Name, path, MostValues, out var present) && Tree.Same(present, known);
        }
    }

    public IEnumerable<Action>? OfAdd(Caller caller, CallData call)
    {
        NodeWrite write = new(NodePath.Split(call.Text("path")), call["value"]);
        return TreeSize.Of(write.Value).Values > MostValues ? Add() : null;

        IEnumerable<Action> Add()
        {
            CheckRoom([write]);
            var uid = caller.Uid;
            yield return () => tree.CheckAdd(caller, write);
            foreach (var part in PartsOf(write, uid))
                yield return part;
        }
    }

    public IEnumerable<Action>? OfMerge(Caller caller, CallData call)
    {
        var parts = Share(NodeChange.FromData(call["writes"]));
        return parts.Count <= 1 ? null : parts.Select(some => (Action)(() => nodes.Limit(
            options.LargestPiece, () => tree.Merge(caller, call, some))));
    }

    /// <summary>Most of a large node.</summary>
    public IEnumerable<Action> TakeAway(string[] path)
    {
        while (nodes.IsLarge(tree.Name, path))
            yield return () => nodes.TakePiece(tree.Name, path);
    }

    /// <summary>In parts that others can wait for, as far as the device knows what there is.</summary>
    private static List<List<NodeChange>> Share(IEnumerable<NodeChange> changes)
    {
        List<List<NodeChange>> parts = [];
        var room = 0;
        foreach (var change in changes)
        {
            var size = TreeSize.Of(change.Known).Values + TreeSize.Of(change.Value).Values;
            if (parts.Count == 0 || parts[^1].Count == MostAtOnce || size > room)
            {
                parts.Add([]);
                room = MostValues;
            }

            parts[^1].Add(change);
            room -= size;
        }

        return parts;
    }

    private IEnumerable<Action> Check(Caller caller, List<NodeWrite> writes)
    {
        CheckRoom(writes);
        foreach (var some in writes.Chunk(MostAtOnce))
            yield return () => Array.ForEach(some, write => tree.CheckWrite(caller, write));
    }

    /// <param name="uid">Who has asked for it. They may sign out, or be deleted elsewhere, in the midst of it.</param>
    private IEnumerable<Action> Store(List<NodeWrite> writes, string? uid)
    {
        foreach (var some in writes.Chunk(MostAtOnce))
            if (!IsLong(some))
                yield return () => tree.Store(some, uid);
            else
                foreach (var part in some.SelectMany(write => Write(write, uid)))
                    yield return part;
    }

    private IEnumerable<Action> Write(NodeWrite write, string? uid)
    {
        foreach (var part in TakeAway(write.Path))
            yield return part;
        if (TreeSize.Of(write.Value).Values <= MostValues)
        {
            yield return () => tree.Store([write], uid);
            yield break;
        }

        yield return () => tree.Store([write with { Value = null }], uid);
        foreach (var part in PartsOf(write, uid))
            yield return part;
    }

    private IEnumerable<Action> PartsOf(NodeWrite write, string? uid) =>
        NodePieces.Of(write.Path, write.Value!, Piece)
            .Select(piece => (Action)(() => tree.Add(new(piece.Path, piece.Value), uid)));

    /// <summary>Together they hold more than is taken away at once.</summary>
    private bool AreLarge(IEnumerable<string[]> paths)
    {
        var room = NodeStore.Piece;
        return paths.Any(path => !IsInSmallPlace(path) && (room -= nodes.Count(tree.Name, path, room + 1)) < 0);
    }

    private bool IsInSmallPlace(string[] path)
    {
        if (path.Length < ToOwner)
            return false;
        var place = PlaceOf(path);
        if (_small.TryGetValue(place, out var written) && written < NodeStore.Piece)
            return true;
        if (nodes.IsLarge(tree.Name, path.AsSpan(0, ToOwner)))
            return false;
        if (_small.Count == MostKnown)
            _small.Clear();
        _small[place] = 0;
        return true;
    }

    private static string PlaceOf(string[] path) => NodePath.Join(path.AsSpan(0, ToOwner));

    private void CheckRoom(IEnumerable<NodeWrite> writes)
    {
        if (writes.Sum(static write => TreeSize.Of(write.Value, NodePath.Join(write.Path).Length).Room)
            > options.LargestChange)
            throw NodeStore.TooMuch;
    }
}
