namespace Backend;

/// <summary>Every commit gets a number. Each device follows the numbers, and so all hear the same things in the same
/// order.</summary>
internal sealed class CommitLog
{
    /// <summary>Whoever is further behind reads the nodes anew instead.</summary>
    private const int Kept = 1000;
    private const int Group = 32;

    /// <summary>Characters. What learners do in a day is far less, but somebody may write much at once.</summary>
    private const int Longest = 64 << 20;

    private readonly CloudStore _store;
    private readonly int _kept;
    private long _seen;
    private long _length;

    /// <param name="since">The last number that is known already; none if all are.</param>
    /// <param name="room">How many times more than usual is kept.</param>
    public CommitLog(CloudStore store, long? since = null, int room = 1)
    {
        (_store, _kept) = (store, Kept * room);
        store.Run("""
            CREATE TABLE IF NOT EXISTS commits (
                number INTEGER PRIMARY KEY AUTOINCREMENT, instance TEXT NOT NULL, writes TEXT NOT NULL
            )
            """);
        _seen = since ?? Last;
    }

    public long Last => _store.Number("SELECT MAX(number) FROM commits");

    /// <summary>Inside a transaction, together with what it tells of.</summary>
    public void Add(string instance, IEnumerable<NodeWrite> writes)
    {
        var json = JsonNode.Object();
        foreach (var (path, value) in writes)
            json[NodePath.Join(path)] = Tree.ToJson(value);
        var text = json.ToJson();
        var number = _store.Number(
            "INSERT INTO commits SELECT COALESCE(MAX(number), 0) + 1, $1, $2 FROM commits RETURNING number",
            instance, text);
        _length += text.Length;
        var isLong = _length > Longest;
        // In groups, for that costs less than one by one.
        if (number % Group == 0 || isLong)
            _store.Run("DELETE FROM commits WHERE number <= $1", number - (isLong ? Kept : _kept));
        if (isLong)
            _length = 0;
    }

    /// <summary>What it tells of earlier times is gone. What has not been followed yet stays, for else everybody would
    /// have to read their nodes anew.</summary>
    public void Forget() => _store.Run(
        "DELETE FROM commits WHERE number <= $1 AND number < (SELECT MAX(number) FROM commits)", _seen);

    /// <summary>What was committed since the last call, in order.</summary>
    /// <param name="missed">Called first if some of it is no longer known.</param>
    public void Follow(Action<string, IReadOnlyList<NodeWrite>> hear, Action missed)
    {
        var commits = _store.Rows(
            "SELECT number, instance, writes FROM commits WHERE number > $1 ORDER BY number",
            static row => (Number: row.GetInt64(0), Instance: row.GetString(1), Writes: row.GetString(2)), _seen);
        if (commits.Count == 0)
            return;
        var isWhole = commits[0].Number == _seen + 1;
        _seen = commits[^1].Number;
        if (!isWhole)
        {
            missed();
            return;
        }

        foreach (var (_, instance, writes) in commits)
            hear(instance, [.. JsonNode.Parse(writes).Members.Select(
                static w => new NodeWrite(NodePath.Split(w.Key), Tree.FromJson(w.Value)))]);
    }
}
