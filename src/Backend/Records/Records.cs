namespace Backend;

/// <summary>One event as it was recorded, with what was known of the user then.</summary>
public sealed record Record(DateTimeOffset Time, string? UserId, string Name, JsonNode Parameters, JsonNode Properties);

/// <summary>What analytics and crash reporting send.</summary>
public sealed class Records
{
    private readonly Cloud _cloud;
    private readonly Lock _gate = new();
    private readonly Dictionary<string, string> _properties = [];
    private string? _userId;

    internal Records(Cloud cloud)
    {
        _cloud = cloud;
        SessionId = cloud.Options.Time.GetUtcNow().ToUnixTimeSeconds();
    }

    /// <summary>One for each installation.</summary>
    public string InstanceId => _cloud.Device;

    public long SessionId { get; }

    /// <summary>What happens while this is off is not recorded anywhere.</summary>
    public bool IsAllowed { get; set; } = true;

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

    /// <summary>Parameters are texts, whole numbers and doubles. Of two with one name the last counts.</summary>
    public void LogEvent(string name, IEnumerable<KeyValuePair<string, object?>>? parameters = null)
    {
        if (!IsAllowed)
            return;
        var json = JsonNode.Object();
        foreach (var (key, value) in parameters ?? [])
            json[key] = Tree.ToJson(Tree.Normalise(value));
        Write(name, json);
    }

    /// <summary>An error that did not end the application.</summary>
    public void LogError(string message, string stack) =>
        LogEvent("error", [new("message", Beginning(message)), new("stack", Beginning(stack))]);

    /// <summary>What this installation has sent, the newest first.</summary>
    public Task<IReadOnlyList<Record>> ReadAsync(int count) => _cloud.Run<IReadOnlyList<Record>>(null, async () =>
    {
        List<Record> records = [];
        for (object? before = null; records.Count < count;)
        {
            var page = Tree.Children(await _cloud.Ask(Offline.Fails, "records/read", CallData.Of(
                ("count", (long)count - records.Count), ("before", before)))).ToList();
            if (page.Count == 0)
                break;
            records.AddRange(
                from child in page
                let record = new CallData(child.Value)
                select new Record(
                    DateTimeOffset.FromUnixTimeMilliseconds(record.Number("time")), record["user"] as string,
                    record.Text("name"), JsonNode.Parse(record.Text("parameters")),
                    JsonNode.Parse(record.Text("properties"))));
            before = new CallData(page[^1].Value)["number"];
        }

        return records;
    });

    /// <summary>All that somebody reads of an error, and no more than the cloud takes.</summary>
    private static string Beginning(string text) => text[..Math.Min(text.Length, 5000)];

    private void Write(string name, JsonNode parameters)
    {
        SortedDictionary<string, object> record;
        lock (_gate)
            record = CallData.Of(
                ("time", _cloud.Options.Time.GetUtcNow().ToUnixTimeMilliseconds()), ("session", SessionId),
                ("user", _userId), ("name", name), ("parameters", parameters.ToJson()),
                ("properties", TextMap.ToJson(_properties)));
        Keep(() => _cloud.Run($"record {name}", () => _cloud.Ask(Offline.Lasts, "records/add", record))).LogErrors();
    }

    /// <summary>A lost event is a warning: an error would be recorded in turn, and be lost as well.</summary>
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
