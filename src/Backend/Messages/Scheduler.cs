using System.Diagnostics;
using System.Globalization;

namespace Backend;

/// <summary>Tasks that wait in the database for their time. When it has come, one of the devices takes the task out
/// and, if its checks hold, sends what it carries to the user's device.</summary>
internal sealed class Scheduler
{
    public const string Queue = "queue-v1";

    /// <summary>Values. Others wait while it is looked at.</summary>
    public const int LargestTask = 1000;

    /// <summary>Characters, of which a message has some hundred.</summary>
    public const int LongestTask = 50_000;

    private const int MostAtOnce = 50;

    /// <summary>Of one task, and of all nodes that it depends on.</summary>
    private const int MostChecks = 20;
    private const int MostCompared = 1000;

    private static readonly TimeSpan Longest = TimeSpan.FromMilliseconds(10);

    /// <summary>Equals nothing that could be expected.</summary>
    private static readonly object TooLarge = new();

    /// <summary>Workflow states keep the token of their user's device under this name.</summary>
    private const string TokenName = "fcm_token";

    /// <summary>What fell due while nobody was here waits so long: somebody has just come, and it may not hold any
    /// more. Nobody wants to be called back who is back.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    private readonly CloudCore _cloud;
    private readonly DateTimeOffset _begun;

    /// <summary>The names of tasks by their time. One that was removed or put off stays until then, and is nothing by
    /// itself: what stands in the database counts.</summary>
    private readonly PriorityQueue<Waiting, DateTimeOffset> _waiting = new();
    private readonly Dictionary<string, HashSet<string>> _byUser = [];
    private bool _isKnown;

    public Scheduler(CloudCore cloud)
    {
        _cloud = cloud;
        _begun = Now;
        cloud.Add("messaging_schedule", Add);
    }

    private DateTimeOffset Now => _cloud.Options.Time.GetUtcNow();

    /// <summary>"messaging_schedule": a message for a time, on condition that a node still holds a value
    /// then.</summary>
    private object? Add(Caller caller, CallData call)
    {
        Dictionary<string, object?> check = new()
        {
            ["type"] = "rtdb",
            ["db-url"] = NodeAddress.Of(CloudHosts.Workflows, NodePath.Split(call.Text("key"))),
            ["expected"] = call["expectedValue"],
        };
        Dictionary<string, object?> task = new()
        {
            ["payload"] = Tree.At(call["payload"], ["notification"]),
            ["checks"] = new[] { check },
            ["uid"] = caller.Uid,
            ["date"] = TimeToSend(call).ToString("O"),
            ["workflow"] = NodeAddress.Of(
                CloudHosts.Workflows, NodePath.Split(call.Text("tokenPath")).SkipLast(1)),
        };
        return _cloud.Commit(() =>
            _cloud.Database.Store([new([Queue, Secrets.New(12)], Tree.Normalise(task))], caller));
    }

    /// <summary>By the cloud's clock. The device's own may be wrong by days, so it tells what time it is
    /// there.</summary>
    private DateTimeOffset TimeToSend(CallData call)
    {
        if (!TryParse(call.Text("timeToSend"), out var time))
            throw new CloudException(CloudError.InvalidArgument, "\"timeToSend\" is no time.");
        return !TryParse(call.Text("now"), out var there) ? time : new(
            Math.Clamp(Now.UtcTicks + (time - there).Ticks, 0, DateTime.MaxValue.Ticks), TimeSpan.Zero);
    }

    /// <summary>Each new task tells its own time: there may be thousands that wait.</summary>
    public void Hear(IReadOnlyList<NodeWrite> writes)
    {
        foreach (var (path, value) in writes)
            if (path is [Queue, var id, .. var below])
                Await(id, below.Length == 0 ? value : _cloud.Database.Look([Queue, id]));
            else if (NodePath.Touch(path, [Queue]))
                HearAnew();
    }

    public void HearAnew() => _isKnown = false;

    /// <summary>The names of all that may still wait.</summary>
    public IEnumerable<string> TasksOf(string uid)
    {
        Know();
        return _byUser.GetValueOrDefault(uid) ?? [];
    }

    /// <summary>As many of those that are due as others can wait for.</summary>
    public void RunDue()
    {
        Know();
        if (!IsDue(out _))
            return;
        List<Waiting> taken = [], gone = [];
        try
        {
            var start = Stopwatch.GetTimestamp();
            _cloud.Commit(() =>
            {
                while (taken.Count < MostAtOnce && Stopwatch.GetElapsedTime(start) < Longest && IsDue(out var next))
                {
                    taken.Add(next);
                    _waiting.Dequeue();
                    if (Take(next.Id))
                        gone.Add(next);
                }

                return true;
            });
        }
        catch
        {
            // They are still there, as on a full disk.
            _waiting.EnqueueRange(taken, Now);
            throw;
        }

        foreach (var (id, uid) in gone)
            if (_byUser.TryGetValue(uid, out var tasks) && tasks.Remove(id) && tasks.Count == 0)
                _byUser.Remove(uid);
    }

    private bool IsDue(out Waiting next) => _waiting.TryPeek(out next, out var time) && time <= Now;

    private void Know()
    {
        if (_isKnown)
            return;
        _waiting.Clear();
        _byUser.Clear();
        foreach (var (id, task) in Tree.Children(_cloud.Nodes.Read(_cloud.Database.Name, [Queue])))
            Await(id, task);
        _isKnown = true;
    }

    private void Await(string id, object? task)
    {
        if (task is null)
            return;
        var uid = Text(task, "uid");
        _waiting.Enqueue(new(id, uid), DueTime(task));
        if (!_byUser.TryGetValue(uid, out var tasks))
            _byUser[uid] = tasks = [];
        tasks.Add(id);
    }

    /// <summary>Inside a commit, where no other device can take it too. False if it was put off.</summary>
    private bool Take(string id)
    {
        if (_cloud.Database.Look([Queue, id]) is not { } task)
            return true;
        if (DueTime(task) > Now)
            return false;
        _cloud.Database.Store([new([Queue, id], null)]);
        var uid = Text(task, "uid");
        if (Hold([.. Tree.Children(Tree.At(task, ["checks"])).Select(static check => check.Value)], uid) &&
            Look(Text(task, "workflow"), uid, TokenName) is string token &&
            // Whoever has left a device still has its token among their things, and may write any there.
            _cloud.Accounts.Sessions.IsOn(token, uid))
            _cloud.Messages.Send(token, ToMessage(Tree.At(task, ["payload"])));
        return true;
    }

    /// <summary>Not if they ask for more than others can wait for.</summary>
    private bool Hold(IReadOnlyCollection<object> checks, string uid) => checks.Count <= MostChecks &&
        _cloud.Nodes.Limit(MostCompared, () => checks.All(
            check => Tree.Same(Look(Text(check, "db-url"), uid), Tree.At(check, ["expected"]))));

    /// <summary>What the user themselves could see.</summary>
    private object? Look(string address, string uid, params ReadOnlySpan<string> below)
    {
        try
        {
            var (host, at) = NodeAddress.Parse(address);
            var tree = host == CloudHosts.Database ? _cloud.Database
                : host == CloudHosts.Workflows ? _cloud.Workflows
                : throw NodeAddress.Unknown(address);
            string[] path = [.. NodePath.Split(at), .. below];
            return !tree.MayRead(uid, path) ? null
                : _cloud.Nodes.TryRead(tree.Name, path, MostCompared, out var value) ? value : TooLarge;
        }
        catch (Exception error) when (error is CloudException or UriFormatException)
        {
            Log.Warning(
                $"[Cloud] A scheduled task names no node: {error.Message[..Math.Min(error.Message.Length, 200)]}");
            return null;
        }
    }

    private static CloudMessage ToMessage(object? payload)
    {
        var texts = Tree.Children(payload).ToDictionary(
            static p => p.Key, static p => p.Value as string ?? Tree.ToJson(p.Value).ToJson());
        return new(texts.GetValueOrDefault("title"), texts.GetValueOrDefault("body"), texts);
    }

    private static string Text(object? map, string name) => Tree.At(map, [name]) as string ?? "";

    /// <summary>What has no readable time is done with at once.</summary>
    private DateTimeOffset DueTime(object task) =>
        !TryParse(Text(task, "date"), out var time) ? DateTimeOffset.MinValue
        : time < _begun ? _begun + Patience : time;

    private static bool TryParse(string text, out DateTimeOffset time) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out time);

    private readonly record struct Waiting(string Id, string Uid);
}
