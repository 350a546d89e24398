namespace Backend;

/// One event as it was recorded, with what was known of the user then.
public sealed record Record(DateTimeOffset Time, string? UserId, string Name, JsonNode Parameters, JsonNode Properties);

/// What analytics and crash reporting send. The newest entries are kept.
public sealed class Records
{
    private const int Kept = 20_000;

    private readonly Cloud _cloud;
    private readonly CloudFile _file;
    private readonly Lock _gate = new();
    private readonly Dictionary<string, string> _properties = [];
    private string? _userId;

    internal Records(Cloud cloud, CloudFile file)
    {
        (_cloud, _file) = (cloud, file);
        SessionId = cloud.Options.Time.GetUtcNow().ToUnixTimeSeconds();
        file.Run("""
            CREATE TABLE IF NOT EXISTS records (
                number INTEGER PRIMARY KEY AUTOINCREMENT, time INTEGER NOT NULL, instance TEXT NOT NULL,
                session INTEGER NOT NULL, user TEXT, name TEXT NOT NULL, parameters TEXT NOT NULL,
                properties TEXT NOT NULL
            )
            """);
    }

    /// One for each installation.
    public string InstanceId => _cloud.Device;

    public long SessionId { get; }

    public void SetUserId(string? userId)
    {
        lock (_gate)
            _userId = userId;
    }

    public void SetProperty(string name, string? value)
    {
        lock (_gate)
            if (value is null)
                _properties.Remove(name);
            else
                _properties[name] = value;
    }

    /// Parameters are texts, whole numbers and doubles. Of two with one name the last counts.
    public void LogEvent(string name, IEnumerable<KeyValuePair<string, object?>>? parameters = null)
    {
        var json = JsonNode.Object();
        foreach (var (key, value) in parameters ?? [])
            json[key] = Tree.ToJson(Tree.Normalise(value));
        Write(name, json);
    }

    /// An error that did not end the application.
    public void LogError(string message, string stack) =>
        LogEvent("error", [new("message", message), new("stack", stack)]);

    /// What this installation has sent, the newest first.
    public Task<IReadOnlyList<Record>> ReadAsync(int count) => _cloud.Ask<IReadOnlyList<Record>>(
        nameof(ReadAsync), Offline.Works, () => _file.Rows(
            "SELECT time, user, name, parameters, properties FROM records WHERE instance = $2 " +
            "ORDER BY number DESC LIMIT $1",
            static row => new Record(
                DateTimeOffset.FromUnixTimeMilliseconds(row.GetInt64(0)), row.IsDBNull(1) ? null : row.GetString(1),
                row.GetString(2), JsonNode.Parse(row.GetString(3)), JsonNode.Parse(row.GetString(4))),
            count, InstanceId));

    private void Write(string name, JsonNode parameters)
    {
        var time = _cloud.Options.Time.GetUtcNow().ToUnixTimeMilliseconds();
        var properties = JsonNode.Object();
        string? user;
        lock (_gate)
        {
            user = _userId;
            foreach (var (key, value) in _properties)
                properties[key] = value;
        }

        Keep(() => _cloud.Ask($"record {name}", Offline.Waits, () =>
        {
            _file.Run(
                "INSERT INTO records (time, instance, session, user, name, parameters, properties) " +
                "VALUES ($1, $2, $3, $4, $5, $6, $7)",
                time, InstanceId, SessionId, user, name, parameters.ToJson(), properties.ToJson());
            return _file.Run("DELETE FROM records WHERE number <= last_insert_rowid() - $1", Kept);
        })).LogErrors();
    }

    /// A lost event is a warning: an error would be recorded in turn, and be lost as well.
    private static async Task Keep(Func<Task> write)
    {
        try
        {
            await write().ConfigureAwait(false);
        }
        catch (ObjectDisposedException)
        {
            // The application has ended.
        }
        catch (Exception error)
        {
            Log.Warning("[Records] An event was lost: " + error.Message);
        }
    }
}
