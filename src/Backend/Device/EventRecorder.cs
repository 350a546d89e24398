namespace Backend;

/// <summary>A recorded event, with the user's properties at that time.</summary>
public sealed record EventRecord(
    DateTimeOffset Time, string? UserId, string Name, JsonNode Parameters, JsonNode Properties);

/// <summary>Records events of analytics and crash reporting in the cloud.</summary>
public sealed class EventRecorder
{
    private readonly Cloud _cloud;
    private readonly Lock _lock = new();
    private readonly Dictionary<string, string> _properties = [];
    private string? _userId;

    internal EventRecorder(Cloud cloud)
    {
        _cloud = cloud;
        SessionId = cloud.Options.Time.GetUtcNow().ToUnixTimeSeconds();
    }

    /// <summary>The id of this installation.</summary>
    public string InstanceId => _cloud.InstallationId;

    /// <summary>The time of the start in Unix seconds, which all events of a run share.</summary>
    public long SessionId { get; }

    /// <summary>Whether events are recorded. While it is false, they are dropped.</summary>
    public bool IsEnabled { get; set; } = true;

    public void SetUserId(string? userId)
    {
        lock (_lock)
            _userId = userId;
    }

    public void SetProperty(string name, string? value)
    {
        lock (_lock)
        {
            if (value is null)
                _properties.Remove(name);
            else
                _properties[name] = value;
        }
    }

    /// <summary>Records an event. Parameters are texts, whole numbers and doubles; of two with the same name, the last
    /// counts.</summary>
    public void LogEvent(string name, IEnumerable<KeyValuePair<string, object?>>? parameters = null)
    {
        if (!IsEnabled)
            return;
        var json = JsonNode.Object();
        foreach (var (key, value) in parameters ?? [])
            json[key] = Tree.ToJson(Tree.Normalise(value));
        Write(name, json);
    }

    /// <summary>Records an error that did not end the application.</summary>
    public void LogError(string message, string stack) =>
        LogEvent("error", [new("message", Truncate(message)), new("stack", Truncate(stack))]);

    /// <summary>Returns the records of this installation, the newest first.</summary>
    public Task<IReadOnlyList<EventRecord>> ReadAsync(int count) => _cloud.Run(null, async () =>
    {
        List<EventRecord> records = [];
        for (object? before = null; records.Count < count;)
        {
            var page = Tree.Children(await _cloud.CallAsync(OfflineRule.Fail, "records/read", CallData.CreateMap(
                ("count", (long)count - records.Count), ("before", before)))).ToList();
            if (page.Count == 0)
                break;
            records.AddRange(
                from child in page
                let record = new CallData(child.Value)
                select new EventRecord(
                    DateTimeOffset.FromUnixTimeMilliseconds(record.GetNumber("time")), record["user"] as string,
                    record.GetText("name"), JsonNode.Parse(record.GetText("parameters")),
                    JsonNode.Parse(record.GetText("properties"))));
            before = new CallData(page[^1].Value)["number"];
        }

        return (IReadOnlyList<EventRecord>)records;
    });

    /// <summary>Cuts a text, since the cloud limits the length of a record.</summary>
    private static string Truncate(string text) => text[..Math.Min(text.Length, 5000)];

    private void Write(string name, JsonNode parameters)
    {
        SortedDictionary<string, object> record;
        lock (_lock)
        {
            record = CallData.CreateMap(
                ("time", _cloud.Options.Time.GetUtcNow().ToUnixTimeMilliseconds()), ("session", SessionId),
                ("user", _userId), ("name", name), ("parameters", parameters.ToJson()),
                ("properties", TextMap.ToJson(_properties)));
        }

        TryAdd(() => _cloud.Run(
            $"record {name}",
            () => _cloud.CallAsync(OfflineRule.Persist, "records/add", record))).LogErrors();
    }

    /// <summary>Logs a warning if an event is lost. An error would be recorded as an event in turn.</summary>
    private static async Task TryAdd(Func<Task> write)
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
