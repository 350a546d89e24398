namespace Backend;

/// <summary>Stores messages that are addressed to a device, or to all devices that have subscribed to a topic. The
/// devices are notified, and fetch them.</summary>
internal sealed class MessageService
{
    private const int MaxTopics = 100;
    private const int MaxTopicLength = 200;

    /// <summary>How many messages a device gets at once. It asks again for more.</summary>
    private const int MaxFetched = 20;

    /// <summary>How many characters of data a device gets at once. The last message may exceed it.</summary>
    private const int MaxFetchedLength = 200_000;

    /// <summary>How long a message waits for its device. There is no greatest number of messages, since those to one
    /// device would then push out those to others.</summary>
    private static readonly TimeSpan MaxAge = TimeSpan.FromDays(90);

    private readonly CloudCore _cloud;
    private readonly CloudStore _store;

    public MessageService(CloudCore cloud)
    {
        (_cloud, _store) = (cloud, cloud.Store);
        _store.Execute("""
            CREATE TABLE IF NOT EXISTS messages (
                number INTEGER PRIMARY KEY AUTOINCREMENT, target TEXT NOT NULL, title TEXT, body TEXT,
                data TEXT NOT NULL
            )
            """);
        // For finding a device's messages without reading all others.
        _store.Execute("CREATE INDEX IF NOT EXISTS messages_by_target ON messages (target, number)");
        _store.Execute("""
            CREATE TABLE IF NOT EXISTS readers (token TEXT PRIMARY KEY, number INTEGER NOT NULL) WITHOUT ROWID
            """);
        cloud.Cleanup.AddTable("messages", "number", () => cloud.Now - (long)MaxAge.TotalMilliseconds);
        cloud.Calls.Add("messages/fetch", Fetch);
        cloud.Calls.Add("messages/send", (caller, call) =>
        {
            caller.RequireOperator();
            return cloud.Commit(() => Send(call.GetText("target"), CloudMessage.FromData(call["message"])));
        });
    }

    /// <summary>Registers a device, which gets the messages that are sent from now on.</summary>
    public void Register(Caller caller)
    {
        caller.LastMessageAtConnect = LastNumber;
        if (!IsDevice(caller.DeviceToken) && _cloud.DiskQuota.TryCountEntry(caller))
        {
            _store.Execute(
                "INSERT INTO readers VALUES ($1, $2) ON CONFLICT DO NOTHING",
                caller.DeviceToken, caller.LastMessageAtConnect);
        }
    }

    /// <summary>Stores a message, inside a commit.</summary>
    public object? Send(string target, CloudMessage message)
    {
        // Numbers are times in Unix milliseconds, so that they also tell a message's age.
        _store.Execute(
            "INSERT INTO messages VALUES ($1, $2, $3, $4, $5)",
            Math.Max(LastNumber + 1, _cloud.Now), target, message.Title, message.Text, TextMap.ToJson(message.Data));
        _cloud.Commits.Add(Notifications.Messages, [new([Notifications.Messages], target)]);
        return null;
    }

    /// <summary>Notifies the devices for which there are new messages.</summary>
    public void OnMessagesSent(IReadOnlyList<NodeWrite> targets)
    {
        foreach (var caller in _cloud.Callers)
        {
            if (targets.Any(t => t.Value is string target && IsAddressedTo(caller, target)))
                caller.Send(Notifications.Messages);
        }
    }

    public void OnCommitsMissed()
    {
        foreach (var caller in _cloud.Callers)
            caller.Send(Notifications.Messages);
    }

    private long LastNumber => _store.QueryNumber("SELECT MAX(number) FROM messages");

    private static bool IsAddressedTo(Caller caller, string target) =>
        target == caller.DeviceToken || caller.Topics?.Contains(target) == true;

    /// <summary>Returns the next messages for a device, after the number up to which it has received all.</summary>
    private object? Fetch(Caller caller, CallData call)
    {
        // A device's token is no topic: others who know it must not read that device's messages.
        caller.Topics =
        [
            .. Tree.Children(call["topics"]).Select(static t => t.Value).OfType<string>().Take(MaxTopics)
                .Where(topic => topic.Length <= MaxTopicLength && !IsDevice(topic)),
        ];
        var (received, last) = (Math.Max(call.GetNumber("known"), LastReadBy(caller)), LastNumber);
        var waiting = ReadNew([caller.DeviceToken, .. caller.Topics], received, ref last);
        // Messages count as received once the device asks for later ones, since an answer may get lost.
        if (waiting.Count == 0)
            received = last;
        if (received > LastReadBy(caller))
            _store.Execute("UPDATE readers SET number = $2 WHERE token = $1", caller.DeviceToken, received);
        return CallData.CreateMap(("last", last), ("messages", waiting));
    }

    /// <param name="last">Becomes the number of the last returned message, if there are more.</param>
    private List<object?> ReadNew(string[] targets, long received, ref long last)
    {
        // The next messages to each target. Searching for all at once would read every message, or sort thousands.
        var next = string.Join(" UNION ALL ", targets.Select(static (_, i) => $"""
            SELECT number FROM (
                SELECT number FROM messages WHERE target = ${i + 3} AND number > $1 AND number <= $2
                ORDER BY number LIMIT {MaxFetched}) AS target{i}
            """));
        List<object?> waiting = [];
        var (length, lastReturned) = (0, last);
        _store.ReadWhile(
            $"""
            SELECT target, title, body, data, number FROM messages WHERE number IN
                (SELECT number FROM ({next}) AS found ORDER BY number LIMIT {MaxFetched})
            ORDER BY number
            """,
            row =>
            {
                waiting.Add(CallData.CreateMap(
                    ("target", row.GetString(0)), ("title", row.GetValue(1) as string),
                    ("text", row.GetValue(2) as string), ("data", row.GetString(3)), ("id", $"{row.GetInt64(4)}")));
                length += row.GetString(3).Length;
                if (waiting.Count < MaxFetched && length <= MaxFetchedLength)
                    return true;
                lastReturned = row.GetInt64(4);
                return false;
            },
            [received, last, .. targets]);
        last = lastReturned;
        return waiting;
    }

    private bool IsDevice(string token) =>
        _store.QueryValue("SELECT 1 FROM readers WHERE token = $1", token) is not null;

    private long LastReadBy(Caller caller) =>
        _store.QueryValue("SELECT number FROM readers WHERE token = $1", caller.DeviceToken) as long?
            ?? caller.LastMessageAtConnect;
}
