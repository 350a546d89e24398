namespace Backend;

/// <summary>A device that is connected, as the cloud knows it.</summary>
/// <param name="outbox">Null for the cloud itself, which sends none.</param>
internal sealed class Caller(Outbox? outbox = null)
{
    private readonly CancellationTokenSource _left = new();

    /// <summary>Brings the device what the cloud tells it, in order.</summary>
    public event Action<string, object?>? Told;

    /// <summary>Where the mails go that it asks for.</summary>
    public Outbox Outbox => outbox!;

    /// <summary>Where it calls from; empty for this process.</summary>
    public string Address { get; init; } = "";

    public bool IsHere => Address.Length == 0;

    /// <summary>Whoever runs the cloud may publish, and write to everybody.</summary>
    public bool IsOperator { get; init; }

    /// <summary>Only the device itself can prove to be this one. Messages find it by this, and others may know
    /// it.</summary>
    public string Token { get; set; } = "";

    /// <summary>Whose numbers its lasting calls have.</summary>
    public string Journal { get; set; } = "";

    /// <summary>What it has asked and what has not begun yet, in order. The dispatcher's.</summary>
    public LinkedList<Request> Requests { get; } = [];

    /// <summary>One of its requests is under way, and the next one waits for that.</summary>
    public volatile bool IsBusy;

    /// <summary>One of its lasting calls could not be made yet. The device comes again with all that have no answer, in
    /// order, so none may overtake it.</summary>
    public bool HasToWait { get; set; }

    /// <summary>It has gone, and hears no answer any more.</summary>
    public bool HasLeft => _left.IsCancellationRequested;

    /// <summary>The code that keeps its user signed in.</summary>
    public string Session { get; set; } = "";

    public CloudUser? User { get; set; }

    public string? Uid => User?.Uid;

    /// <summary>What it listens to, by its own numbers.</summary>
    public Dictionary<long, Subscription> Subscriptions { get; } = [];

    /// <summary>What was sent before is for a device only if it is known since then.</summary>
    public long FirstMessage { get; set; }

    /// <summary>None until somebody there listens to messages.</summary>
    public HashSet<string>? Topics { get; set; }

    /// <summary>From any thread.</summary>
    public bool IsKnown(long now) => User?.IsKnown(now) == true;

    /// <summary>Whose turn it is, among those at an address. All new accounts there are one. From any thread.</summary>
    public string AccountAt(long now) => IsKnown(now) && Uid is { } uid ? uid : "";

    /// <summary>The device has gone: nobody wants to read any more what it has asked for.</summary>
    public CancellationToken Left => _left.Token;

    public void Leave() => _left.Cancel();

    public void Tell(string what, object? data = null) => Told?.Invoke(what, data);

    public void RequireOperator()
    {
        if (!IsOperator)
            throw new CloudException(CloudError.PermissionDenied, "Only those who run the cloud may do that.");
    }
}
