namespace Ostra.Cloud.Attribution;

/// <summary>Stands where an attribution service would be reached, which no desktop has: it keeps what it is told, and
/// nothing leaves the computer. What may not leave it, it doesn't even keep.</summary>
internal sealed class AttributionSdk
{
    private const int MaxCalls = 100;

    private readonly Queue<(string Name, IReadOnlyDictionary<string, string> Values)> _events = [];
    private bool _isOutsideGdpr;

    /// <summary>With the parameters of a link, and where it leads.</summary>
    public event Action<IReadOnlyDictionary<string, string>, string>? DeepLinkReceived;

    public static AttributionSdk Instance => Stage.GetState<AttributionSdk>();

    /// <summary>The latest ones.</summary>
    public IReadOnlyCollection<(string Name, IReadOnlyDictionary<string, string> Values)> Events => _events;

    /// <summary>No service has given it one.</summary>
    public string DeviceId => "";

    public string DeveloperKey { get; private set; } = "";

    public string AppId { get; private set; } = "";

    public string CustomerUserId { get; private set; } = "";

    public bool IsDebugLogOn { get; set; }

    public bool IsStarted { get; private set; }

    /// <summary>Whether the answers of a consent dialog count. There is none, and nobody has agreed to
    /// anything.</summary>
    public bool CollectsTcfData { get; set; }

    private bool MaySend => IsStarted && _isOutsideGdpr;

    public void Initialise(string developerKey, string appId)
    {
        DeveloperKey = developerKey;
        AppId = appId;
    }

    /// <summary>The preset for people whom nobody has to ask.</summary>
    public void SetConsentOutsideGdpr() => _isOutsideGdpr = true;

    public void Start() => IsStarted = true;

    public void SendEvent(string name, IReadOnlyDictionary<string, string> values)
    {
        if (!MaySend)
            return;
        _events.Enqueue((name, values));
        while (_events.Count > MaxCalls)
            _events.Dequeue();
    }

    public void SetCustomerUserId(string id)
    {
        if (MaySend)
            CustomerUserId = id;
    }

    public void ReceiveDeepLink(IReadOnlyDictionary<string, string> parameters, string value) =>
        DeepLinkReceived?.Invoke(parameters, value);
}
