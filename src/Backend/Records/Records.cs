using Microsoft.Data.Sqlite;

namespace Backend;

/// What analytics and crash reporting send. The newest entries are kept.
public sealed class Records
{
    private const int Most = 20_000;

    private readonly Cloud _cloud;
    private readonly Dictionary<string, string> _properties = [];
    private string? _userId;

    internal Records(Cloud cloud, SqliteConnection connection)
    {
        _cloud = cloud;
        connection.Run("""
            CREATE TABLE IF NOT EXISTS records (
                number INTEGER PRIMARY KEY AUTOINCREMENT, time INTEGER NOT NULL, device TEXT NOT NULL, user TEXT,
                name TEXT NOT NULL, detail TEXT NOT NULL
            )
            """);
    }

    /// One for each installation.
    public string InstanceId => _cloud.Device;

    public string SessionId { get; } = Guid.NewGuid().ToString("N");

    public void SetUserId(string? userId) => _userId = userId;

    public void SetProperty(string name, string? value)
    {
        lock (_properties)
            if (value is null)
                _properties.Remove(name);
            else
                _properties[name] = value;
    }

    /// Texts, whole numbers and doubles are parameters.
    public void LogEvent(string name, IEnumerable<KeyValuePair<string, object?>>? parameters = null)
    {
        var detail = JsonNode.Object();
        foreach (var (key, value) in parameters ?? [])
            detail[key] = Tree.ToJson(Tree.Normalise(value));
        Write(name, detail);
    }

    /// An error that did not end the application.
    public void LogError(string message, string stack) =>
        Write("error", new[] { ("message", message), ("stack", stack) }.Aggregate(JsonNode.Object(), static (json, part) =>
        {
            json[part.Item1] = part.Item2;
            return json;
        }));

    /// The newest first.
    public Task<IReadOnlyList<(string Name, JsonNode Detail)>> ReadAsync(int count) =>
        _cloud.Run<IReadOnlyList<(string, JsonNode)>>(connection =>
        {
            List<(string, JsonNode)> found = [];
            using var command = connection.Command("SELECT name, detail FROM records ORDER BY number DESC LIMIT $1", count);
            using var reader = command.ExecuteReader();
            while (reader.Read())
                found.Add((reader.GetString(0), JsonNode.Parse(reader.GetString(1))));
            return found;
        });

    private void Write(string name, JsonNode detail)
    {
        lock (_properties)
            foreach (var (key, value) in _properties)
                detail[$"user.{key}"] = value;
        detail["session"] = SessionId;
        var (time, user, text) = (_cloud.Options.Time.GetUtcNow().ToUnixTimeMilliseconds(), _userId, detail.ToJson());
        _cloud.RunOnline(connection =>
        {
            connection.Run(
                "INSERT INTO records (time, device, user, name, detail) VALUES ($1, $2, $3, $4, $5)", time, _cloud.Device, user, name, text);
            var number = (long)connection.Read("SELECT last_insert_rowid()")!;
            return number % 100 == 0 ? connection.Run("DELETE FROM records WHERE number <= $1", number - Most) : 0;
        });
    }
}
