using System.Globalization;

namespace Backend;

/// Tasks that wait in the database for their time. When it has come, one of the devices takes the task out and, if its
/// checks hold, sends what it carries to the user's device.
internal sealed class Scheduler(Cloud cloud, NodeStore nodes)
{
    public const string Queue = "queue-v1";

    /// Workflow states keep the token of their user's device under this name.
    private const string TokenName = "fcm_token";

    private DateTimeOffset _next = DateTimeOffset.MinValue;

    private DateTimeOffset Now => cloud.Options.Time.GetUtcNow();

    /// "messaging_schedule": a message for a time, on condition that a node still holds a value then.
    public object? Add(CallData call)
    {
        Dictionary<string, object?> check = new()
        {
            ["type"] = "rtdb",
            ["db-url"] = cloud.Workflows.Root.Child(call.Text("key")).Address,
            ["expected"] = call["expectedValue"],
        };
        Dictionary<string, object?> task = new()
        {
            ["payload"] = Tree.At(call["payload"], ["notification"]),
            ["checks"] = new[] { check },
            ["uid"] = cloud.Accounts.CurrentUser?.Uid,
            ["date"] = call.Text("timeToSend"),
            ["workflow"] = cloud.Workflows.Root.Child(call.Text("tokenPath")).Parent?.Address,
        };
        if (!TryParse(call.Text("timeToSend"), out _))
            throw new CloudException(CloudError.InvalidArgument, "\"timeToSend\" is no time.");
        cloud.Database.Store([new([Queue, Secrets.New(12)], Tree.Normalise(task))], asOperator: false);
        return null;
    }

    public void Hear(IReadOnlyList<NodeWrite> writes)
    {
        if (writes.Any(static w => NodePath.Touch(w.Path, [Queue])))
            HearAnew();
    }

    public void HearAnew() => _next = DateTimeOffset.MinValue;

    public void RunDue()
    {
        if (Now < _next)
            return;
        var queue = Tree.Children(cloud.Database.Look([Queue]));
        var tasks = queue.Select(static t => (Id: t.Key, Due: DueTime(t.Value))).ToList();
        _next = tasks.Select(t => t.Due).Append(DateTimeOffset.MaxValue).Min();
        if (Now < _next)
            return;
        // Looked at again inside, where no other device can take them too.
        cloud.Commit(() => tasks.Where(t => t.Due <= Now).Count(t => Take(t.Id)));
        cloud.Messaging.Deliver();
    }

    private bool Take(string id)
    {
        if (cloud.Database.Look([Queue, id]) is not { } task)
            return false;
        cloud.Database.Store([new([Queue, id], null)], asOperator: true);
        var uid = Text(task, "uid");
        if (Tree.Children(Tree.At(task, ["checks"])).All(c => Holds(c.Value, uid)) &&
            Look(Text(task, "workflow"), uid, TokenName) is string token &&
            cloud.Messaging.IsDevice(token))
            cloud.Messaging.Send(token, ToMessage(Tree.At(task, ["payload"])));
        return true;
    }

    private bool Holds(object check, string uid) =>
        Tree.Same(Look(Text(check, "db-url"), uid), Tree.At(check, ["expected"]));

    /// What the user themselves could see.
    private object? Look(string address, string uid, string below = "")
    {
        try
        {
            var node = cloud.FromAddress(address).Child(below);
            return Access.MayRead(nodes, node.Database.Name, uid, node.Path) ? node.Database.Look(node.Path) : null;
        }
        catch (Exception error) when (error is CloudException or UriFormatException)
        {
            Log.Warning($"[Cloud] A scheduled task names no node: {error.Message}");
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

    /// What has no readable time is done with at once.
    private static DateTimeOffset DueTime(object task) =>
        TryParse(Text(task, "date"), out var time) ? time : DateTimeOffset.MinValue;

    private static bool TryParse(string text, out DateTimeOffset time) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out time);
}
