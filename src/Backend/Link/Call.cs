namespace Backend;

/// <summary>Something that a device asks of the cloud. The data is a value as the database knows them.</summary>
internal sealed class Call(string name, object? data, Offline rule)
{
    private readonly TaskCompletionSource<object?> _answer = new();

    public string Name => name;

    public object? Data => data;

    public Offline Rule => rule;

    /// <summary>Their order on this device.</summary>
    public long Id { get; set; }

    /// <summary>The same when the call is repeated; none for one that may be.</summary>
    public long Number { get; set; }

    /// <summary>Nobody waits for it any more.</summary>
    public bool IsOfEarlierRun { get; init; }

    /// <summary>Of all lasting calls without an answer, the lowest number.</summary>
    public long FirstOpen { get; set; }

    public Task<object?> Answer => _answer.Task;

    public void Finish(object? value) => _answer.TrySetResult(value);

    public void Fail(Exception error) => _answer.TrySetException(error);
}
