namespace Backend;

/// <summary>A place in the database. Two references are equal when they name the same node.</summary>
public sealed class DatabaseReference : IEquatable<DatabaseReference>
{
    private readonly Database _database;
    private readonly string[] _path;

    internal DatabaseReference(Database database, string[] path) => (_database, _path) = (database, path);

    /// <summary>The whole node, first as it is and then after every change. Handlers are called where the cloud was
    /// opened.</summary>
    public event Action<DatabaseEvent> ValueChanged
    {
        add => _database.Add(nameof(ValueChanged), value, new ValueListener(_database, _path, value));
        remove => _database.Remove(nameof(ValueChanged), value, _path);
    }

    /// <summary>Every child that is there, then every new one.</summary>
    public event Action<DatabaseEvent> ChildAdded
    {
        add => _database.Add(nameof(ChildAdded), value, Children(ChildChange.Added, value));
        remove => _database.Remove(nameof(ChildAdded), value, _path);
    }

    public event Action<DatabaseEvent> ChildChanged
    {
        add => _database.Add(nameof(ChildChanged), value, Children(ChildChange.Changed, value));
        remove => _database.Remove(nameof(ChildChanged), value, _path);
    }

    public event Action<DatabaseEvent> ChildRemoved
    {
        add => _database.Add(nameof(ChildRemoved), value, Children(ChildChange.Removed, value));
        remove => _database.Remove(nameof(ChildRemoved), value, _path);
    }

    /// <summary>The last name; none at the root.</summary>
    public string? Key => _path.Length == 0 ? null : _path[^1];

    public DatabaseReference Root => _database.Root;

    public DatabaseReference? Parent => _path.Length == 0 ? null : new(_database, _path[..^1]);

    /// <summary>The absolute address, from which the node can be found again.</summary>
    public string Address => NodeAddress.Of(_database.Host, _path);

    internal Database Database => _database;

    internal string[] Path => _path;

    public DatabaseReference Child(string path) => new(_database, [.. _path, .. NodePath.Split(path)]);

    /// <summary>All that was written here before. A node with years in it may come with what is written
    /// meanwhile.</summary>
    public Task<DataSnapshot> GetValueAsync() => _database.Read(_path);

    /// <summary>Without a network, as this device has known it last. If it never has, this waits.</summary>
    /// <param name="later">Paths of children that are left out where they can be read at any time, as the cloud is on
    /// this computer. Even without any, others need not wait for a node with years in it.</param>
    public Task<DataSnapshot> GetKnownValueAsync(IReadOnlyList<string>? later = null) =>
        _database.ReadKnown(_path, later);

    /// <summary>The same, without a snapshot of all that is there.</summary>
    public Task<object?> ReadKnownAsync(Func<INodeReader> newReader) => _database.ReadKnown(_path, newReader);

    /// <summary>The next <see cref="GetKnownValueAsync"/> that leaves out the same finds most of it done.</summary>
    public void ReadAhead(IReadOnlyList<string> later) => _database.ReadAhead(_path, later);

    /// <summary>The same for the next <see cref="ReadKnownAsync"/>.</summary>
    public void ReadAhead(Func<INodeReader> newReader) => _database.ReadAhead(_path, newReader: newReader);

    /// <summary>Waits for the network. True if the node holds something else than this device has known.</summary>
    public Task<bool> RefreshAsync() => _database.Refresh(_path);

    /// <summary>Replaces the whole node; null removes it.</summary>
    public Task SetValueAsync(object? value) => _database.Write([new(_path, Tree.Normalise(value))]);

    /// <summary>Writes only what differs from what this device has known here. Where another device has changed an
    /// entry since, theirs stays, unless the claim's node still holds the claim: then this device has the last
    /// word.</summary>
    public Task MergeValueAsync(object? known, object? value, DatabaseReference claimNode, string claim) =>
        _database.Merge(
            [.. NodeChange.Between(_path, Tree.Normalise(known), Tree.Normalise(value))], claimNode._path, claim);

    public Task SetRawJsonValueAsync(string json) => SetValueAsync(JsonNode.Parse(json));

    public Task RemoveValueAsync() => SetValueAsync(null);

    /// <summary>Writes to many places below this one, all or nothing. What is long reaches a server in several calls,
    /// whatever happens.</summary>
    public Task UpdateChildrenAsync(IEnumerable<KeyValuePair<string, object?>> values) =>
        _database.Write([.. values.Select(v => new NodeWrite(Below(v.Key), Tree.Normalise(v.Value)))]);

    /// <summary>The same, if a child holds the expected value; otherwise nothing is written, and the call is
    /// aborted.</summary>
    public Task UpdateChildrenAsync(
        IEnumerable<KeyValuePair<string, object?>> values, string child, object? expected) =>
        _database.WriteIf(
            Below(child), Tree.Normalise(expected),
            [.. values.Select(v => new NodeWrite(Below(v.Key), Tree.Normalise(v.Value)))]);

    /// <summary>The function gets a copy of the present value, runs off the main thread, and may run again.</summary>
    public Task<DataSnapshot> RunTransaction(Func<object?, TransactionResult> change) =>
        _database.Change(_path, change);

    /// <summary>For operators: replaces the node whatever the rights say, as with a workflow graph.</summary>
    public Task PublishAsync(object? value) => _database.Write([new(_path, Tree.Normalise(value))], asOperator: true);

    public bool Equals(DatabaseReference? other) =>
        other is not null && other._database == _database && other._path.AsSpan().SequenceEqual(_path);

    public override bool Equals(object? obj) => Equals(obj as DatabaseReference);

    public override int GetHashCode() => NodePath.Join(_path).GetHashCode();

    public override string ToString() => Address;

    /// <summary>The node itself is no child: an empty path would replace it.</summary>
    private string[] Below(string path) => NodePath.Split(path) is { Length: > 0 } names
        ? [.. _path, .. names]
        : throw new CloudException(CloudError.InvalidArgument, $"\"{path}\" names no child.");

    private ChildListener Children(ChildChange change, Action<DatabaseEvent> handler) =>
        new(_database, _path, change, handler);
}
