namespace Backend;

/// <summary>The path of a node, through which it is read, written and listened to. Two references are equal if they
/// name the same node.</summary>
public sealed class DatabaseReference : IEquatable<DatabaseReference>
{
    private readonly Database _database;
    private readonly string[] _path;

    internal DatabaseReference(Database database, string[] path) => (_database, _path) = (database, path);

    /// <summary>Raised with the node's value, at first and after each change, in the context in which the cloud was
    /// opened.</summary>
    public event Action<DatabaseEvent> ValueChanged
    {
        add => _database.Listeners.Add(nameof(ValueChanged), value, new ValueListener(_database, _path, value));
        remove => _database.Listeners.Remove(nameof(ValueChanged), value, _path);
    }

    /// <summary>Raised for each existing child, then for each new one.</summary>
    public event Action<DatabaseEvent> ChildAdded
    {
        add => _database.Listeners.Add(nameof(ChildAdded), value, CreateChildListener(ChildChange.Added, value));
        remove => _database.Listeners.Remove(nameof(ChildAdded), value, _path);
    }

    public event Action<DatabaseEvent> ChildChanged
    {
        add => _database.Listeners.Add(nameof(ChildChanged), value, CreateChildListener(ChildChange.Changed, value));
        remove => _database.Listeners.Remove(nameof(ChildChanged), value, _path);
    }

    public event Action<DatabaseEvent> ChildRemoved
    {
        add => _database.Listeners.Add(nameof(ChildRemoved), value, CreateChildListener(ChildChange.Removed, value));
        remove => _database.Listeners.Remove(nameof(ChildRemoved), value, _path);
    }

    /// <summary>The last name of the path; null for the root.</summary>
    public string? Key => _path.Length == 0 ? null : _path[^1];

    public DatabaseReference Root => _database.Root;

    public DatabaseReference? Parent => _path.Length == 0 ? null : new(_database, _path[..^1]);

    /// <summary>The node's URL, for <see cref="Cloud.FromUrl"/>. It isn't a web page.</summary>
    public string Url => NodeUrl.Create(_database.Host, _path);

    internal Database Database => _database;

    internal string[] Path => _path;

    public DatabaseReference Child(string path) => new(_database, [.. _path, .. NodePath.Split(path)]);

    /// <summary>Reads the node, including all earlier writes of this device.</summary>
    public Task<DataSnapshot> GetValueAsync() => _database.Read(_path);

    /// <summary>Reads the node. Without a network, returns the copy on this device, or waits for the network if there
    /// is no copy.</summary>
    /// <param name="excludedPaths">Relative paths of nodes to leave out. If it isn't null, even if empty, a large node
    /// is read in the background.</param>
    /// <param name="isCurrent">Whether the copy is current already, so that it is read without the network.</param>
    public Task<DataSnapshot> GetCachedValueAsync(
        IReadOnlyList<string>? excludedPaths = null, bool isCurrent = false) =>
        _database.ReadCached(_path, excludedPaths, isCurrent);

    /// <summary>Reads the node like <see cref="GetCachedValueAsync"/>, but passes the values to a reader instead of
    /// building a snapshot.</summary>
    public Task<object?> ReadCachedAsync(Func<INodeReader> newReader) => _database.ReadCached(_path, newReader);

    /// <summary>Begins to read in the background for the next <see cref="GetCachedValueAsync"/> with the same
    /// argument.</summary>
    public void ReadAhead(IReadOnlyList<string> excludedPaths) => _database.ReadAhead(_path, excludedPaths);

    /// <summary>Begins to read in the background for the next <see cref="ReadCachedAsync"/>.</summary>
    public void ReadAhead(Func<INodeReader> newReader) => _database.ReadAhead(_path, newReader: newReader);

    /// <summary>Updates the copy of the node on this device, as soon as there is a network. Returns whether the copy
    /// has changed.</summary>
    public Task<bool> RefreshAsync() => _database.Refresh(_path);

    /// <summary>Replaces the node and all below it; null removes it.</summary>
    public Task SetValueAsync(object? value) => _database.Write([new(_path, Tree.Normalise(value))]);

    /// <summary>Writes the entries that differ between the old and the new value. If another device has changed an
    /// entry meanwhile, that device's value stays, unless this device still holds the claim: then its own value
    /// wins.</summary>
    /// <param name="claimNode">The node that contains the id of the device that has last taken over the user's
    /// nodes.</param>
    /// <param name="claim">This device's id, as it would stand in that node.</param>
    public Task MergeValueAsync(object? oldValue, object? value, DatabaseReference claimNode, string claim)
    {
        var changes = NodeChange.FindDifferences(_path, Tree.Normalise(oldValue), Tree.Normalise(value));
        return _database.Merge([.. changes], claimNode._path, claim);
    }

    public Task SetRawJsonValueAsync(string json) => SetValueAsync(JsonNode.Parse(json));

    public Task RemoveValueAsync() => SetValueAsync(null);

    /// <summary>Writes several nodes below this one, in one transaction unless they are too long for a single call to a
    /// server.</summary>
    public Task UpdateChildrenAsync(IEnumerable<KeyValuePair<string, object?>> values) =>
        _database.Write([.. values.Select(v => new NodeWrite(PathBelow(v.Key), Tree.Normalise(v.Value)))]);

    /// <summary>Writes several nodes below this one in one transaction, if a child has the expected value. Throws
    /// otherwise.</summary>
    public Task UpdateChildrenAsync(
        IEnumerable<KeyValuePair<string, object?>> values, string child, object? expected) =>
        _database.WriteIf(
            PathBelow(child), Tree.Normalise(expected),
            [.. values.Select(v => new NodeWrite(PathBelow(v.Key), Tree.Normalise(v.Value)))]);

    /// <summary>Changes the node with a function. It gets a copy of the value, runs on another thread, and runs again
    /// if the node has changed meanwhile.</summary>
    public Task<DataSnapshot> RunTransaction(Func<object?, TransactionResult> change) =>
        _database.RunTransaction(_path, change);

    /// <summary>Replaces a node that users can only read, such as a workflow graph. For operators.</summary>
    public Task PublishAsync(object? value) => _database.Write([new(_path, Tree.Normalise(value))], asOperator: true);

    public bool Equals(DatabaseReference? other) =>
        other is not null && other._database == _database && other._path.AsSpan().SequenceEqual(_path);

    public override bool Equals(object? obj) => Equals(obj as DatabaseReference);

    public override int GetHashCode() => NodePath.Join(_path).GetHashCode();

    public override string ToString() => Url;

    /// <summary>Throws for an empty path, which would replace this node itself.</summary>
    private string[] PathBelow(string path) => NodePath.Split(path) is { Length: > 0 } names
        ? [.. _path, .. names]
        : throw new CloudException(CloudError.InvalidArgument, $"\"{path}\" names no child.");

    private ChildListener CreateChildListener(ChildChange change, Action<DatabaseEvent> handler) =>
        new(_database, _path, change, handler);
}
