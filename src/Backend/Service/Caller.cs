namespace Backend;

/// <summary>The state of a device's calls, which run one after another.</summary>
internal enum CallerState
{
    /// <summary>No call waits or runs.</summary>
    Idle,

    /// <summary>The next call waits in the queue of all devices.</summary>
    Ready,

    /// <summary>A call runs, and the next one has to wait for it.</summary>
    Running,
}

/// <summary>A connected device, as the cloud sees it: its user, its waiting calls and its subscriptions.</summary>
/// <param name="outbox">The folder for mails that the device requests. Null for the cloud itself.</param>
internal sealed class Caller(Outbox? outbox = null)
{
    private volatile bool _isDisconnected;

    /// <summary>Raised for each notification to the device, in order.</summary>
    public event Action<string, object?>? EventSent;

    /// <summary>Whether the device hasn't received its earlier notifications yet, so that it can't get more.</summary>
    public Func<bool> IsBehind { get; set; } = static () => false;

    /// <summary>The folder for mails that the device requests.</summary>
    public Outbox Outbox => outbox!;

    /// <summary>The network address of the device; empty within this process.</summary>
    public string NetworkAddress { get; init; } = "";

    public bool IsLocal => NetworkAddress.Length == 0;

    /// <summary>Whether the device may publish, and send messages to all users.</summary>
    public bool IsOperator { get; init; }

    /// <summary>The device's public id, to which messages are addressed. It is the digest of a secret that only the
    /// device knows.</summary>
    public string DeviceToken { get; set; } = "";

    /// <summary>The id of the device's journal. The numbers of saved calls are unique only within one
    /// journal.</summary>
    public string JournalId { get; set; } = "";

    /// <summary>The calls that haven't begun yet, in order. Only for the dispatcher.</summary>
    public LinkedList<Request> PendingRequests { get; } = [];

    /// <summary>Whether the device's next call may run. Only for the dispatcher.</summary>
    public CallerState State { get; set; }

    /// <summary>Whether a saved call has failed for a temporary reason. The device will reconnect and repeat all
    /// unanswered calls in order, so no later one may run now.</summary>
    public bool MustRetry { get; set; }

    /// <summary>Whether the device has disconnected.</summary>
    public bool IsDisconnected => _isDisconnected;

    /// <summary>The code that keeps the device's user signed in.</summary>
    public string SessionCode { get; set; } = "";

    public CloudUser? User { get; set; }

    public string? Uid => User?.Uid;

    /// <summary>The uid of the user who has entered their password again on this connection; null if none has.</summary>
    public string? ReauthenticatedUid { get; set; }

    /// <summary>The device's subscriptions, by the ids that it has given them.</summary>
    public Dictionary<long, Subscription> Subscriptions { get; } = [];

    /// <summary>The number of the last message before the device connected. A new device gets only later
    /// ones.</summary>
    public long LastMessageAtConnect { get; set; }

    /// <summary>The topics whose messages the device wants; null until it fetches messages.</summary>
    public HashSet<string>? Topics { get; set; }

    /// <summary>Whether the user's account is more than a day old. Can be called from any thread.</summary>
    public bool IsEstablished(long now) => User?.IsEstablished(now) == true;

    /// <summary>Returns the account's key in fair queues: its uid. All new accounts share an empty key, so that a
    /// stranger gains no time by creating many. Can be called from any thread.</summary>
    public string GetAccountKey(long now) => IsEstablished(now) && Uid is { } uid ? uid : "";

    public void Disconnect() => _isDisconnected = true;

    public void Send(string eventName, object? data = null) => EventSent?.Invoke(eventName, data);

    public void RequireOperator()
    {
        if (!IsOperator)
            throw new CloudException(CloudError.PermissionDenied, "Only operators of the cloud may do that.");
    }
}
