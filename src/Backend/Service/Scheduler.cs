using System.Diagnostics;
using System.Globalization;

namespace Backend;

/// <summary>Runs scheduled tasks from the database, such as reminders to practise. A due task is removed and, if its
/// checks hold, its message is sent to the user's device. Of several processes that share a database, only one does
/// so.</summary>
internal sealed class Scheduler
{
    /// <summary>How many values a task may have, since other calls wait while it is read.</summary>
    public const int MaxTaskValues = 1000;

    /// <summary>How many characters a task may have, since it waits for months. A usual message has some
    /// hundred.</summary>
    public const int MaxTaskLength = 8000;

    /// <summary>How many tasks run in one transaction.</summary>
    private const int BatchSize = 50;

    /// <summary>How many tasks of a deleted user are removed at once. Large ones take almost a millisecond
    /// each.</summary>
    private const int RemovalSize = 10;

    /// <summary>How many checks a task may have.</summary>
    private const int MaxChecks = 20;
    private const int MaxComparedValues = 1000;

    private static readonly TimeSpan MaxRunTime = TimeSpan.FromMilliseconds(10);

    /// <summary>Stands for a node that is too large to compare. It equals no expected value.</summary>
    private static readonly object TooLarge = new();

    /// <summary>The name under which a workflow's state has the token of the user's device.</summary>
    private const string TokenName = "fcm_token";

    /// <summary>How long tasks still wait that became due before the cloud was started. The user may just have come
    /// back, and then a reminder to come back is pointless.</summary>
    private static readonly TimeSpan StartupDelay = TimeSpan.FromMinutes(1);

    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(10);

    private readonly CloudCore _cloud;
    private readonly CloudStore _store;
    private readonly DateTimeOffset _startedAt;

    /// <summary>When to look for due tasks again.</summary>
    private DateTimeOffset _nextRun;

    public Scheduler(CloudCore cloud)
    {
        (_cloud, _store) = (cloud, cloud.Store);
        _startedAt = Now;
        // An index of the tasks in the queue node, so that they needn't be kept in memory.
        _store.Execute("""
            CREATE TABLE IF NOT EXISTS tasks (id TEXT PRIMARY KEY, uid TEXT NOT NULL, due INTEGER NOT NULL)
            WITHOUT ROWID
            """);
        _store.Execute("CREATE INDEX IF NOT EXISTS tasks_by_time ON tasks (due)");
        _store.Execute("CREATE INDEX IF NOT EXISTS tasks_by_user ON tasks (uid)");
        // A repaired file has the queue, but no index of it yet.
        if (_store.QueryValue("SELECT 1 FROM tasks LIMIT 1") is null)
            IndexQueue();
        cloud.Calls.Add("messaging_schedule", ScheduleMessage);
    }

    private DateTimeOffset Now => _cloud.Options.Time.GetUtcNow();

    /// <summary>Answers "messaging_schedule": schedules a message that is sent if a node then still has an expected
    /// value.</summary>
    private object? ScheduleMessage(Caller caller, CallData call)
    {
        Dictionary<string, object?> check = new()
        {
            ["type"] = "rtdb",
            ["db-url"] = NodeUrl.Create(CloudHosts.Workflows, NodePath.Split(call.GetText("key"))),
            ["expected"] = call["expectedValue"],
        };
        Dictionary<string, object?> task = new()
        {
            ["payload"] = Tree.At(call["payload"], ["notification"]),
            ["checks"] = new[] { check },
            ["uid"] = caller.Uid,
            ["date"] = ConvertTimeToSend(call).ToString("O"),
            ["workflow"] = NodeUrl.Create(
                CloudHosts.Workflows, NodePath.Split(call.GetText("tokenPath")).SkipLast(1)),
        };
        return _cloud.Commit(() => _cloud.Database.CheckAndStore(
            [new([NodeNames.TaskQueue, Secrets.Create(12)], Tree.Normalise(task))], caller));
    }

    /// <summary>Returns the due time by the cloud's clock. The device sends its current time along, since its clock may
    /// be wrong by days.</summary>
    private DateTimeOffset ConvertTimeToSend(CallData call)
    {
        if (!TryParse(call.GetText("timeToSend"), out var time))
            throw new CloudException(CloudError.InvalidArgument, "\"timeToSend\" is no time.");
        return !TryParse(call.GetText("now"), out var deviceNow) ? time : new(
            Math.Clamp(Now.UtcTicks + (time - deviceNow).Ticks, 0, DateTime.MaxValue.Ticks), TimeSpan.Zero);
    }

    /// <summary>Updates the index of tasks, inside the transaction that writes the nodes.</summary>
    public void OnStored(IReadOnlyList<NodeWrite> writes)
    {
        foreach (var (path, value) in writes)
        {
            if (path is [NodeNames.TaskQueue, var id, .. var below])
                IndexTask(id, below.Length == 0 ? value : _cloud.Database.Read([NodeNames.TaskQueue, id]));
            else if (NodePath.Overlap(path, [NodeNames.TaskQueue]))
                IndexQueue();
        }
    }

    /// <summary>Looks for due tasks soon, if this or another process has written any.</summary>
    public void OnCommit(IReadOnlyList<NodeWrite> writes)
    {
        if (writes.Any(static write => NodePath.Overlap(write.Path, [NodeNames.TaskQueue])))
            OnCommitsMissed();
    }

    public void OnCommitsMissed() => _nextRun = default;

    /// <summary>Removes some of a user's tasks, inside a commit. Returns false if there are no more.</summary>
    public bool RemoveTasksOf(string uid)
    {
        var tasks = _store.Query(
            $"SELECT id FROM tasks WHERE uid = $1 LIMIT {RemovalSize}",
            static row => new NodeWrite([NodeNames.TaskQueue, row.GetString(0)], null), uid);
        if (tasks.Count > 0)
            _cloud.Database.Store(tasks);
        return tasks.Count == RemovalSize;
    }

    /// <summary>Runs some of the due tasks in one transaction. The others follow at the next call, so that devices are
    /// answered in between.</summary>
    public void RunDue()
    {
        if (Now < _nextRun)
            return;
        if (FindDue().Count > 0)
        {
            // If that fails, as on a full disk, it is tried again later.
            _nextRun = Now + RetryDelay;
            _cloud.Commit(() =>
            {
                var start = Stopwatch.GetTimestamp();
                // Search again: another process may just have run them.
                foreach (var id in FindDue().TakeWhile(_ => Stopwatch.GetElapsedTime(start) < MaxRunTime))
                    RunTask(id);
                return true;
            });
        }

        var next = _store.QueryValue("SELECT MIN(due) FROM tasks WHERE due >= $1", FirstDueTime) is long due
            ? DateTimeOffset.FromUnixTimeMilliseconds(due) : DateTimeOffset.MaxValue;
        _nextRun = IsStarting && next > _startedAt + StartupDelay ? _startedAt + StartupDelay : next;
    }

    private bool IsStarting => Now < _startedAt + StartupDelay;

    /// <summary>The earliest time of tasks that may run now, in Unix milliseconds.</summary>
    private long FirstDueTime => IsStarting ? _startedAt.ToUnixTimeMilliseconds() : long.MinValue;

    private List<string> FindDue() => _store.Query(
        $"SELECT id FROM tasks WHERE due >= $1 AND due <= $2 ORDER BY due LIMIT {BatchSize}",
        static row => row.GetString(0), FirstDueTime, Now.ToUnixTimeMilliseconds());

    /// <summary>Builds the index of all tasks anew.</summary>
    private void IndexQueue()
    {
        _store.Execute("DELETE FROM tasks");
        var tree = _cloud.Database.Name;
        var after = NodeNames.TaskQueue + "/";
        while (_cloud.Nodes.PathsAfter(tree, after, 1) is [var path]
            && path.Split('/') is [NodeNames.TaskQueue, var id, ..])
        {
            IndexTask(id, _cloud.Nodes.Read(tree, [NodeNames.TaskQueue, id]));
            after = MapRow.EndOfMap($"{NodeNames.TaskQueue}/{id}/");
        }
    }

    private void IndexTask(string id, object? task)
    {
        if (task is null)
        {
            _store.ExecuteDeferred("DELETE FROM tasks WHERE id = $1", id);
            return;
        }

        // A task without a valid time is due at once.
        var time = TryParse(GetText(task, "date"), out var date) ? date : Now;
        _store.ExecuteDeferred(
            "INSERT INTO tasks VALUES ($1, $2, $3) ON CONFLICT (id) DO UPDATE SET uid = $2, due = $3",
            id, GetText(task, "uid"), time.ToUnixTimeMilliseconds());
    }

    /// <summary>Removes a task and sends its message if its checks hold. Runs inside a commit, so that no other process
    /// does the same.</summary>
    private void RunTask(string id)
    {
        var task = _cloud.Database.Read([NodeNames.TaskQueue, id]);
        _cloud.Database.Store([new([NodeNames.TaskQueue, id], null)]);
        var uid = GetText(task, "uid");
        if (ChecksHold([.. Tree.Children(Tree.At(task, ["checks"])).Select(static check => check.Value)], uid) &&
            ReadAs(GetText(task, "workflow"), uid, TokenName) is string token &&
            // The state may have the token of a device that the user has left, or any text that they wrote there.
            _cloud.Accounts.Sessions.IsSignedIn(token, uid))
        {
            _cloud.Messages.Send(token, ToMessage(Tree.At(task, ["payload"])));
        }
    }

    /// <summary>Whether all checks hold. False if they need to read too much.</summary>
    private bool ChecksHold(IReadOnlyCollection<object> checks, string uid) => checks.Count <= MaxChecks &&
        _cloud.Nodes.RunLimited(MaxComparedValues, () => checks.All(
            check => Tree.AreEqual(ReadAs(GetText(check, "db-url"), uid), Tree.At(check, ["expected"]))));

    /// <summary>Reads a node with the rights of a user. Returns null if it isn't allowed or there is none.</summary>
    private object? ReadAs(string address, string uid, params ReadOnlySpan<string> below)
    {
        try
        {
            var (host, pathText) = NodeUrl.Parse(address);
            var tree = host == CloudHosts.Database ? _cloud.Database
                : host == CloudHosts.Workflows ? _cloud.Workflows
                : throw NodeUrl.CreateUnknownHostError(address);
            string[] path = [.. NodePath.Split(pathText), .. below];
            return !tree.MayRead(uid, path) ? null
                : _cloud.Nodes.TryRead(tree.Name, path, MaxComparedValues, out var value) ? value : TooLarge;
        }
        catch (Exception error) when (error is CloudException or UriFormatException)
        {
            // On a server, strangers could fill the log.
            if (!_cloud.Options.IsServer)
                Log.Warning($"[Cloud] A scheduled task has no valid URL: {error.Message}");
            return null;
        }
    }

    private static CloudMessage ToMessage(object? payload)
    {
        var texts = Tree.Children(payload).ToDictionary(
            static p => p.Key, static p => p.Value as string ?? TreeWriter.ToText(p.Value));
        return new(texts.GetValueOrDefault("title"), texts.GetValueOrDefault("body"), texts);
    }

    private static string GetText(object? map, string name) => Tree.At(map, [name]) as string ?? "";

    private static bool TryParse(string text, out DateTimeOffset time) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out time);
}
