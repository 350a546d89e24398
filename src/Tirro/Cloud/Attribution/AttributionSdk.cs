namespace Ostra.Cloud.Attribution;

/// <summary>Replaces the SDK of an attribution service, which desktops don't have. It sends nothing, and only records
/// the events that it would be allowed to send.</summary>
internal sealed class AttributionSdk
{
    private const int MaxEvents = 100;

    private readonly Queue<(string Name, IReadOnlyDictionary<string, string> Values)> _events = [];
    private bool _isOutsideGdpr;

    /// <summary>Raised with the parameters of a link, and the link itself.</summary>
    public event Action<IReadOnlyDictionary<string, string>, string>? DeepLinkReceived;

    public static AttributionSdk Instance => Stage.GetState<AttributionSdk>();

    /// <summary>The latest events that it was allowed to send, oldest first.</summary>
    public IReadOnlyCollection<(string Name, IReadOnlyDictionary<string, string> Values)> Events => _events;

    /// <summary>Always "", since there is no service to assign one.</summary>
    public string DeviceId => "";

    public string DeveloperKey { get; private set; } = "";

    public string AppId { get; private set; } = "";

    public string CustomerUserId { get; private set; } = "";

    public bool IsDebugLogOn { get; set; }

    public bool IsStarted { get; private set; }

    /// <summary>Whether the answers of a standard consent dialog (TCF) are used. There is no such dialog.</summary>
    public bool CollectsTcfData { get; set; }

    private bool MaySend => IsStarted && _isOutsideGdpr;

    public void Initialise(string developerKey, string appId)
    {
        DeveloperKey = developerKey;
        AppId = appId;
    }

    /// <summary>Allows events to be sent, for learners in countries that require no consent.</summary>
    public void SetConsentOutsideGdpr() => _isOutsideGdpr = true;

    public void Start() => IsStarted = true;

    public void SendEvent(string name, IReadOnlyDictionary<string, string> values)
    {
        if (!MaySend)
            return;
        _events.Enqueue((name, values));
        while (_events.Count > MaxEvents)
            _events.Dequeue();
    }

    public void SetCustomerUserId(string id)
    {
        if (MaySend)
            CustomerUserId = id;
    }

    /// <summary>Raises <see cref="DeepLinkReceived"/>, as an SDK does when a campaign's link has brought the
    /// learner.</summary>
    public void ReceiveDeepLink(IReadOnlyDictionary<string, string> parameters, string value) =>
        DeepLinkReceived?.Invoke(parameters, value);
}
