namespace Backend;

/// A device that is connected, as the cloud knows it.
/// <param name="tell">What is told to it arrives in order.</param>
internal sealed class Caller(Outbox outbox, Action<string, object?> tell)
{
    /// Where the mails go that it asks for.
    public Outbox Outbox => outbox;

    /// Where it calls from; empty for this process.
    public string Address { get; init; } = "";

    public bool IsHere => Address.Length == 0;

    /// Whoever runs the cloud may publish, and write to everybody.
    public bool IsOperator { get; init; }

    public string Device { get; set; } = "";

    /// By which messages find it.
    public string Token { get; set; } = "";

    /// Whose numbers its lasting calls have.
    public string Journal { get; set; } = "";

    /// The code that keeps its user signed in.
    public string Session { get; set; } = "";

    public CloudUser? User { get; set; }

    public string? Uid => User?.Uid;

    /// What it listens to, by its own numbers.
    public Dictionary<long, Subscription> Subscriptions { get; } = [];

    /// None until somebody there listens to messages.
    public HashSet<string>? Topics { get; set; }

    public void Tell(string what, object? data = null) => tell(what, data);

    public void RequireOperator()
    {
        if (!IsOperator)
            throw new CloudException(CloudError.PermissionDenied, "Only those who run the cloud may do that.");
    }
}
