using System.Globalization;

namespace Backend;

/// <summary>The log of all commits, with ascending numbers. Several processes can share the database. Each reads the
/// log from its last number on, so that all see the same changes in the same order.</summary>
internal sealed class CommitLog
{
    /// <summary>The maximum number of missed commits that a process catches up on. If it has missed more, it reads the
    /// nodes again.</summary>
    private const int MaxLag = 1000;
    private const int BatchSize = 1000;

    /// <summary>How many bytes of commits are searched or deleted at once, since other calls wait meanwhile.</summary>
    private const int MaxBatchBytes = 1 << 20;

    /// <summary>The pause between two batches, in which others can write. They look for the lock only every few
    /// milliseconds.</summary>
    private static readonly TimeSpan TrimPause = TimeSpan.FromMilliseconds(10);

    /// <summary>How many commits are kept for the next backup, which may fail for long on a full disk.</summary>
    private const int MaxCommitsBeforeBackup = 1_000_000;

    /// <summary>From this number of characters on, the log is cut without waiting for the backup.</summary>
    private const int MaxLogLength = 1 << 30;

    private const string InsertNext =
        "INSERT INTO commits SELECT COALESCE((SELECT number FROM commits ORDER BY number DESC LIMIT 1), 0) + 1, $1, $2";

    private readonly CloudStore _store;
    private readonly int _maxCommits;

    /// <summary>Commits of this process, so that they needn't be parsed again.</summary>
    private readonly Dictionary<long, (string Text, IReadOnlyList<NodeWrite> Writes, Caller? Writer)> _ownCommits = [];
    private long _lastProcessed;
    private long _lengthSinceTrim;

    /// <param name="lastProcessed">The last number that was processed already; null for the newest one.</param>
    /// <param name="maxCommits">How many commits are kept until the next backup.</param>
    public CommitLog(CloudStore store, long? lastProcessed = null, int maxCommits = MaxCommitsBeforeBackup)
    {
        _store = store;
        _maxCommits = maxCommits;
        store.Execute("""
            CREATE TABLE IF NOT EXISTS commits (
                number INTEGER PRIMARY KEY AUTOINCREMENT, topic TEXT NOT NULL, writes TEXT NOT NULL
            )
            """);
        _lastProcessed = lastProcessed ?? NewestNumber;
    }

    /// <summary>The device whose change is running; null for the cloud itself.</summary>
    public Caller? Writer { get; set; }

    /// <summary>The number of the last commit that was processed here.</summary>
    public long LastProcessed => _lastProcessed;

    /// <summary>Whether commits were missed, because their processing has failed. The next <see cref="ProcessNew"/>
    /// reports that.</summary>
    public bool HasMissed { get; set; }

    public long NewestNumber => _store.QueryNumber("SELECT number FROM commits ORDER BY number DESC LIMIT 1");

    /// <summary>Adds an entry, inside the transaction that writes the nodes.</summary>
    /// <param name="topic">What was changed: the name of a tree, or of a service such as "accounts".</param>
    /// <param name="uid">The user who has written the nodes; null for the cloud itself. Throws if the account was
    /// deleted meanwhile.</param>
    public void Add(string topic, IReadOnlyList<NodeWrite> writes, string? uid = null)
    {
        var text = TreeWriter.ToText(writes.Select(static write => (NodePath.Join(write.Path), write.Value)));
        var number = uid is null
            ? _store.QueryNumber($"{InsertNext} RETURNING number", topic, text)
            : _store.QueryNumber(
                $"""
                {InsertNext} WHERE EXISTS (SELECT 1 FROM accounts WHERE uid = $3 AND signed_in >= 0)
                RETURNING number
                """,
                topic, text, uid);
        if (number == 0)
            throw new CloudException(CloudError.PermissionDenied, "This account was deleted.");
        _ownCommits[number] = (text, writes, Writer);
        _lengthSinceTrim += text.Length;
    }

    /// <summary>Deletes some of the oldest commits if the log is too long. Returns whether there may be more.</summary>
    public bool TrimStep()
    {
        var isLong = _lengthSinceTrim > MaxLogLength;
        var hasMore = DeleteBatch(NewestNumber - (isLong ? MaxLag : _maxCommits));
        if (isLong && !hasMore)
            _lengthSinceTrim = 0;
        return hasMore;
    }

    /// <summary>Deletes the commits that a backup contains, in small batches.</summary>
    public void Trim(long lastInBackup)
    {
        // Processes that are a little behind still need the latest commits.
        while (DeleteBatch(lastInBackup - MaxLag))
            Thread.Sleep(TrimPause);
    }

    /// <summary>Deletes the contents of all commits that mention a user, in small batches, including those that are
    /// processed meanwhile. The numbers stay: otherwise, processes that haven't read them yet would have to read all
    /// nodes again.</summary>
    /// <param name="after">The last commit that was searched already.</param>
    public IEnumerable<Action> EraseUser(string uid, long after = 0)
    {
        var uidInJson = ((JsonNode)uid).ToJson().Trim('"');
        // Search for the uid in paths only, since it may also be a common word.
        object?[] patterns =
        [
            .. NodeNames.BeforeUid.SelectMany(name => new[] { $"{name}/{uidInJson}/", $"{name}/{uidInJson}\"" }),
        ];
        var condition = string.Join(" OR ", patterns.Select(static (_, i) => $"instr(writes, ${i + 3}) > 0"));
        var first = Math.Max(after + 1, _store.QueryNumber("SELECT MIN(number) FROM commits"));
        // Commits of the deletion itself aren't processed yet, and stay.
        while (first <= _lastProcessed)
        {
            var (from, to) = (first, EndOfBatch(first, _lastProcessed));
            first = to + 1;
            yield return () => _store.Execute(
                $"UPDATE commits SET writes = '{{}}' WHERE number >= $1 AND number <= $2 AND ({condition})",
                [from, to, .. patterns]);
        }
    }

    /// <summary>Deletes the oldest commits up to a number. Returns false if there are none.</summary>
    private bool DeleteBatch(long last)
    {
        var first = _store.QueryNumber("SELECT MIN(number) FROM commits");
        if (first == 0 || first > last)
            return false;
        var end = EndOfBatch(first, last);
        _store.Write(() => _store.Execute("DELETE FROM commits WHERE number <= $1", end));
        return true;
    }

    private long EndOfBatch(long first, long last)
    {
        var (end, length) = (Math.Min(last, first + BatchSize - 1), 0L);
        _store.ReadWhile(
            "SELECT number, octet_length(writes) FROM commits WHERE number >= $1 AND number <= $2 ORDER BY number",
            row =>
            {
                length += Convert.ToInt64(row.GetValue(1), CultureInfo.InvariantCulture);
                if (length <= MaxBatchBytes)
                    return true;
                end = row.GetInt64(0);
                return false;
            },
            first, end);
        return end;
    }

    /// <summary>Reports all commits since the last call, in order, including those of other processes.</summary>
    /// <param name="onMissed">Called instead if the log no longer contains all of them, or if an earlier error has
    /// prevented their processing.</param>
    public void ProcessNew(Action<string, IReadOnlyList<NodeWrite>, Caller?> onCommit, Action onMissed)
    {
        while (ProcessBatch(onCommit, onMissed))
        {
        }
    }

    /// <summary>Reports the next commits. Returns false if there are no more.</summary>
    private bool ProcessBatch(Action<string, IReadOnlyList<NodeWrite>, Caller?> onCommit, Action onMissed)
    {
        var commits = _store.Query(
            $"SELECT number, topic, writes FROM commits WHERE number > $1 ORDER BY number LIMIT {MaxLag}",
            static row => (Number: row.GetInt64(0), Topic: row.GetString(1), Writes: row.GetString(2)),
            _lastProcessed);
        if (HasMissed || (commits.Count > 0 && commits[0].Number != _lastProcessed + 1))
        {
            _lastProcessed = NewestNumber;
            HasMissed = false;
            onMissed();
            return false;
        }

        if (commits.Count == 0)
            return false;
        _lastProcessed = commits[^1].Number;
        foreach (var (number, topic, text) in commits)
        {
            // Compare the text: after a rollback, another process may have used the same number.
            var isOwn = _ownCommits.Remove(number, out var ownCommit) && ownCommit.Text == text;
            onCommit(topic, isOwn ? ownCommit.Writes : ParseWrites(text), isOwn ? ownCommit.Writer : null);
        }

        _ownCommits.Clear();
        return commits.Count == MaxLag;
    }

    private static List<NodeWrite> ParseWrites(string json) =>
    [
        .. JsonNode.Parse(json).Members.Select(
            static write => new NodeWrite(NodePath.SplitStored(write.Key), Tree.FromJson(write.Value))),
    ];
}
