using System.Diagnostics;
using System.Globalization;

namespace Backend;

/// <summary>Runs scheduled tasks from the database, such as reminders to practise. A due task is removed and, if its
/// checks hold, its message is sent to the user's device. Of several processes that share a database, only one does
/// so.</summary>
internal sealed class Scheduler
{
    public const string QueueNode = "queue-v1";

    /// <summary>How many values a task may have, since other calls wait while it is read.</summary>
    public const int MaxTaskValues = 1000;

    /// <summary>How many characters a task may have. A usual message has some hundred.</summary>
    public const int MaxTaskLength = 50_000;

    private const int BatchSize = 50;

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

    private readonly CloudCore _cloud;
    private readonly DateTimeOffset _startedAt;

    /// <summary>The ids of tasks by due time. It may contain removed or postponed tasks; the database
    /// decides.</summary>
    private readonly PriorityQueue<WaitingTask, DateTimeOffset> _waiting = new();
    private readonly Dictionary<string, HashSet<string>> _taskIdsByUser = [];
    private bool _isLoaded;

    public Scheduler(CloudCore cloud)
    {
        _cloud = cloud;
        _startedAt = Now;
        cloud.AddCall("messaging_schedule", ScheduleMessage);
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
        return _cloud.Commit(() =>
            _cloud.Database.CheckAndStore([new([QueueNode, Secrets.Create(12)], Tree.Normalise(task))], caller));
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

    /// <summary>Schedules the tasks that were written, without reading all others again.</summary>
    public void OnCommit(IReadOnlyList<NodeWrite> writes)
    {
        foreach (var (path, value) in writes)
        {
            if (path is [QueueNode, var id, .. var below])
                Enqueue(id, below.Length == 0 ? value : _cloud.Database.Read([QueueNode, id]));
            else if (NodePath.Overlap(path, [QueueNode]))
                OnCommitsMissed();
        }
    }

    public void OnCommitsMissed() => _isLoaded = false;

    /// <summary>Returns the ids of a user's tasks. Some may have run or been removed already.</summary>
    public IEnumerable<string> TasksOf(string uid)
    {
        Load();
        return _taskIdsByUser.GetValueOrDefault(uid) ?? [];
    }

    /// <summary>Runs tasks that are due, for at most ten milliseconds. The others follow at the next call.</summary>
    public void RunDue()
    {
        Load();
        if (!IsDue(out _))
            return;
        List<WaitingTask> dequeued = [], finished = [];
        try
        {
            var start = Stopwatch.GetTimestamp();
            _cloud.Commit(() =>
            {
                while (dequeued.Count < BatchSize
                    && Stopwatch.GetElapsedTime(start) < MaxRunTime && IsDue(out var next))
                {
                    dequeued.Add(next);
                    _waiting.Dequeue();
                    if (RunTask(next.Id))
                        finished.Add(next);
                }

                return true;
            });
        }
        catch
        {
            // The commit failed, as on a full disk, so the tasks are still in the database.
            _waiting.EnqueueRange(dequeued, Now);
            throw;
        }

        foreach (var (id, uid) in finished)
        {
            if (_taskIdsByUser.TryGetValue(uid, out var tasks) && tasks.Remove(id) && tasks.Count == 0)
                _taskIdsByUser.Remove(uid);
        }
    }

    private bool IsDue(out WaitingTask next) => _waiting.TryPeek(out next, out var time) && time <= Now;

    private void Load()
    {
        if (_isLoaded)
            return;
        _waiting.Clear();
        _taskIdsByUser.Clear();
        foreach (var (id, task) in Tree.Children(_cloud.Nodes.Read(_cloud.Database.Name, [QueueNode])))
            Enqueue(id, task);
        _isLoaded = true;
    }

    private void Enqueue(string id, object? task)
    {
        if (task is null)
            return;
        var uid = GetText(task, "uid");
        _waiting.Enqueue(new(id, uid), DueTime(task));
        if (!_taskIdsByUser.TryGetValue(uid, out var tasks))
            _taskIdsByUser[uid] = tasks = [];
        tasks.Add(id);
    }

    /// <summary>Removes a task and sends its message if its checks hold. Runs inside a commit, so that no other process
    /// does the same. Returns false if the task was postponed.</summary>
    private bool RunTask(string id)
    {
        if (_cloud.Database.Read([QueueNode, id]) is not { } task)
            return true;
        if (DueTime(task) > Now)
            return false;
        _cloud.Database.Store([new([QueueNode, id], null)]);
        var uid = GetText(task, "uid");
        if (ChecksHold([.. Tree.Children(Tree.At(task, ["checks"])).Select(static check => check.Value)], uid) &&
            ReadAs(GetText(task, "workflow"), uid, TokenName) is string token &&
            // The state may have the token of a device that the user has left, or any text that they wrote there.
            _cloud.Accounts.Sessions.IsSignedIn(token, uid))
        {
            _cloud.Messages.Send(token, ToMessage(Tree.At(task, ["payload"])));
        }

        return true;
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
            Log.Warning(
                $"[Cloud] A scheduled task has no valid URL: {error.Message[..Math.Min(error.Message.Length, 200)]}");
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

    /// <summary>Returns when a task is due. A task without a valid time is due at once.</summary>
    private DateTimeOffset DueTime(object task) =>
        !TryParse(GetText(task, "date"), out var time) ? DateTimeOffset.MinValue
        : time < _startedAt ? _startedAt + StartupDelay : time;

    private static bool TryParse(string text, out DateTimeOffset time) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out time);

    private readonly record struct WaitingTask(string Id, string Uid);
}
