namespace Backend;

/// Something that a device asks of the cloud. The data is a value as the database knows them.
internal sealed class Call(string name, object? data, Offline rule)
{
    private readonly TaskCompletionSource<object?> _answer = new();

    public string Name => name;

    public object? Data => data;

    public Offline Rule => rule;

    /// Their order on this device.
    public long Id { get; set; }

    /// The same when the call is repeated; none for one that may be.
    public long Number { get; set; }

    /// Of all lasting calls without an answer, the lowest number.
    public long FirstOpen { get; set; }

    public Task<object?> Answer => _answer.Task;

    public void Finish(object? value) => _answer.TrySetResult(value);

    public void Fail(Exception error) => _answer.TrySetException(error);
}
