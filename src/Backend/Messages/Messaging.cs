using Microsoft.Data.Sqlite;

namespace Backend;

/// Messages from the cloud to its devices. They wait until their device runs.
public sealed class Messaging
{
    private readonly Cloud _cloud;
    private readonly HashSet<string> _topics;
    private Action<CloudMessage>? _received;

    internal Messaging(Cloud cloud, SqliteConnection connection)
    {
        _cloud = cloud;
        connection.Run("""
            CREATE TABLE IF NOT EXISTS messages (
                number INTEGER PRIMARY KEY AUTOINCREMENT, target TEXT NOT NULL, body TEXT, data TEXT NOT NULL
            );
            CREATE TABLE IF NOT EXISTS message_places (device TEXT PRIMARY KEY, number INTEGER NOT NULL) WITHOUT ROWID;
            """);
        connection.Run(
            "INSERT OR IGNORE INTO message_places SELECT $1, COALESCE(MAX(number), 0) FROM messages", cloud.Device);
        _topics = [.. (DeviceFile.Read(cloud.Options.DeviceFolder, "topics") ?? "").Split('\n', StringSplitOptions.RemoveEmptyEntries)];
    }

    /// From the first handler on, what has been waiting is delivered.
    public event Action<CloudMessage> MessageReceived
    {
        add
        {
            _received += value;
            _cloud.Run(connection => Deliver(connection));
        }
        remove => _received -= value;
    }

    /// One for each installation.
    public Task<string> GetTokenAsync() => Task.FromResult(_cloud.Device);

    public Task SubscribeAsync(string topic) => ChangeTopics(() => _topics.Add(topic));

    public Task UnsubscribeAsync(string topic) => ChangeTopics(() => _topics.Remove(topic));

    /// To a topic, or to the device with this token.
    public Task SendAsync(string target, string? text, IReadOnlyDictionary<string, string> data) =>
        _cloud.RunOnline(connection => Send(connection, target, text, data));

    internal bool Send(SqliteConnection connection, string target, string? text, IReadOnlyDictionary<string, string> data)
    {
        var json = JsonNode.Object();
        foreach (var (key, value) in data)
            json[key] = value;
        connection.Run("INSERT INTO messages (target, body, data) VALUES ($1, $2, $3)", target, text, json.ToJson());
        return Deliver(connection);
    }

    internal bool Deliver(SqliteConnection connection)
    {
        if (_received is null)
            return false;
        var last = Convert.ToInt64(connection.Read("SELECT number FROM message_places WHERE device = $1", _cloud.Device));
        List<(long Number, string Target, string? Text, JsonNode Data)> waiting = [];
        using (var command = connection.Command("SELECT number, target, body, data FROM messages WHERE number > $1 ORDER BY number", last))
        using (var reader = command.ExecuteReader())
            while (reader.Read())
                waiting.Add((reader.GetInt64(0), reader.GetString(1), reader.IsDBNull(2) ? null : reader.GetString(2),
                    JsonNode.Parse(reader.GetString(3))));
        if (waiting.Count == 0)
            return false;
        connection.Run("UPDATE message_places SET number = $2 WHERE device = $1", _cloud.Device, waiting[^1].Number);
        foreach (var (_, target, text, data) in waiting)
            if (target == _cloud.Device || _topics.Contains(target))
            {
                CloudMessage message = new(
                    target == _cloud.Device ? null : target, text, data.Members.ToDictionary(m => m.Key, m => m.Value.AsText));
                _cloud.Post(() => _received?.Invoke(message));
            }

        return true;
    }

    private Task ChangeTopics(Action change) => _cloud.Run(_ =>
    {
        change();
        DeviceFile.Write(_cloud.Options.DeviceFolder, "topics", string.Join('\n', _topics));
        return true;
    });
}
