namespace Backend;

/// <summary>A device's call to the cloud, with its answer. In the cloud it is a <see cref="Request"/>. Its data
/// consists of the same types of values as nodes, see <see cref="Tree"/>.</summary>
internal sealed class Call(string name, object? data, OfflineRule rule)
{
    private readonly TaskCompletionSource<object?> _answer = new();

    public string Name => name;

    public object? Data => data;

    public OfflineRule Rule => rule;

    /// <summary>The id by which the answer finds the call. Ids ascend in the order of the calls.</summary>
    public long Id { get; set; }

    /// <summary>A number that stays the same when the call is repeated, so that the cloud carries it out once; 0 for
    /// calls that may be repeated.</summary>
    public long Number { get; set; }

    /// <summary>Whether the call was made before the application was restarted.</summary>
    public bool IsOfEarlierRun { get; init; }

    /// <summary>The lowest number of all saved calls without an answer. The cloud may forget the completed calls below
    /// it.</summary>
    public long LowestUnanswered { get; set; }

    public Task<object?> Answer => _answer.Task;

    /// <summary>Returns the lowest number that a call at a given time can have. Numbers are nanoseconds since
    /// 1970.</summary>
    public static long LowestNumberAt(DateTimeOffset moment) => (moment - DateTimeOffset.UnixEpoch).Ticks * 100;

    public void Complete(object? value) => _answer.TrySetResult(value);

    public void Fail(Exception error) => _answer.TrySetException(error);
}
