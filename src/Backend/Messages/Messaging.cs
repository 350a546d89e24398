namespace Backend;

/// Something that the cloud tells its devices, for a person, for the application or for both.
public sealed record CloudMessage(string? Title, string? Text, IReadOnlyDictionary<string, string> Data)
{
    /// The topic that it came by; none if it was sent to this device alone.
    public string? Topic { get; init; }
}

/// Messages from the cloud to its devices. They wait until their device runs and listens.
public sealed class Messaging
{
    private const int Kept = 1000;
    private const string TopicsFile = "topics";

    private readonly Cloud _cloud;
    private readonly CloudFile _file;
    private readonly string _token;
    private readonly HashSet<string> _topics;
    private volatile Action<CloudMessage>? _received;

    internal Messaging(Cloud cloud, CloudFile file)
    {
        (_cloud, _file) = (cloud, file);
        file.Run("""
            CREATE TABLE IF NOT EXISTS messages (
                number INTEGER PRIMARY KEY AUTOINCREMENT, target TEXT NOT NULL, title TEXT, body TEXT,
                data TEXT NOT NULL
            )
            """);
        file.Run("CREATE TABLE IF NOT EXISTS readers (token TEXT PRIMARY KEY, number INTEGER NOT NULL) WITHOUT ROWID");
        _token = DeviceFile.ReadOrMake(cloud.Options.DeviceFolder, "message-token", () => Secrets.New());
        file.Run("INSERT OR IGNORE INTO readers SELECT $1, COALESCE(MAX(number), 0) FROM messages", _token);
        var topics = DeviceFile.Read(cloud.Options.DeviceFolder, TopicsFile) ?? "";
        _topics = [.. topics.Split('\n', StringSplitOptions.RemoveEmptyEntries)];
    }

    /// From the first handler on, what has been waiting is delivered.
    public event Action<CloudMessage> MessageReceived
    {
        add
        {
            _received += value;
            _cloud.Ask("receive", Offline.Waits, Deliver);
        }
        remove => _received -= value;
    }

    /// Every new handler hears the token.
    public event Action<string> TokenReceived
    {
        add => _cloud.Post(() => value(_token));
        remove { }
    }

    /// One for each installation.
    public Task<string> GetTokenAsync() => _cloud.Ask(nameof(GetTokenAsync), Offline.Fails, () => _token);

    public Task SubscribeAsync(string topic) => ChangeTopics(nameof(SubscribeAsync), () => _topics.Add(topic));

    public Task UnsubscribeAsync(string topic) => ChangeTopics(nameof(UnsubscribeAsync), () => _topics.Remove(topic));

    /// To a topic, or to the device with this token.
    public Task SendAsync(string target, CloudMessage message) => _cloud.Ask(nameof(SendAsync), Offline.Fails, () =>
    {
        Send(target, message);
        return Deliver();
    });

    /// A learner may name a device that is to be woken, but no topic, which everybody hears.
    internal bool IsDevice(string target) =>
        _file.Value("SELECT 1 FROM readers WHERE token = $1", target) is not null;

    internal void Send(string target, CloudMessage message)
    {
        var data = JsonNode.Object();
        foreach (var (key, value) in message.Data)
            data[key] = value;
        _file.Run(
            "INSERT INTO messages (target, title, body, data) VALUES ($1, $2, $3, $4)",
            target, message.Title, message.Text, data.ToJson());
        _file.Run("DELETE FROM messages WHERE number <= last_insert_rowid() - $1", Kept);
    }

    /// Raises what is new for this device.
    internal bool Deliver()
    {
        if (_received is null)
            return false;
        var waiting = _file.Rows(
            "SELECT number, target, title, body, data FROM messages " +
            "WHERE number > (SELECT number FROM readers WHERE token = $1)",
            static row => (Number: row.GetInt64(0), Target: row.GetString(1), Message: new CloudMessage(
                row.IsDBNull(2) ? null : row.GetString(2), row.IsDBNull(3) ? null : row.GetString(3),
                JsonNode.Parse(row.GetString(4)).Members.ToDictionary(static m => m.Key, static m => m.Value.AsText))),
            _token);
        if (waiting.Count == 0)
            return false;
        _file.Run("UPDATE readers SET number = $2 WHERE token = $1", _token, waiting.Max(w => w.Number));
        foreach (var (_, target, message) in waiting)
            if (target == _token)
                _cloud.Post(() => _received?.Invoke(message));
            else if (_topics.Contains(target))
                _cloud.Post(() => _received?.Invoke(message with { Topic = target }));
        return true;
    }

    private Task ChangeTopics(string call, Func<bool> change) => _cloud.Ask(call, Offline.Fails, () =>
    {
        if (change())
            DeviceFile.Write(_cloud.Options.DeviceFolder, TopicsFile, string.Join('\n', _topics));
        return true;
    });
}
