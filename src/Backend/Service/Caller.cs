namespace Backend;

/// A device that is connected, as the cloud knows it.
internal sealed class Caller(Outbox outbox)
{
    /// Brings the device what the cloud tells it, in order.
    public event Action<string, object?>? Told;

    /// Where the mails go that it asks for.
    public Outbox Outbox => outbox;

    /// Where it calls from; empty for this process.
    public string Address { get; init; } = "";

    public bool IsHere => Address.Length == 0;

    /// Whoever runs the cloud may publish, and write to everybody.
    public bool IsOperator { get; init; }

    /// Only the device itself can prove to be this one. Messages find it by this, and others may know it.
    public string Token { get; set; } = "";

    /// Whose numbers its lasting calls have.
    public string Journal { get; set; } = "";

    /// One of these could not be made yet. The device comes again with all that have no answer, in order, so none may
    /// overtake it.
    public bool HasToWait { get; set; }

    /// The code that keeps its user signed in.
    public string Session { get; set; } = "";

    public CloudUser? User { get; set; }

    public string? Uid => User?.Uid;

    /// What it listens to, by its own numbers.
    public Dictionary<long, Subscription> Subscriptions { get; } = [];

    /// None until somebody there listens to messages.
    public HashSet<string>? Topics { get; set; }

    public void Tell(string what, object? data = null) => Told?.Invoke(what, data);

    public void RequireOperator()
    {
        if (!IsOperator)
            throw new CloudException(CloudError.PermissionDenied, "Only those who run the cloud may do that.");
    }
}
