using Backend;

namespace Orvo.Remoting;

/// <summary>Tells whether the internet can be reached. The checks begin on first use.</summary>
public sealed class NetConnectivity : IDisposable
{
    private readonly UrlConnectivity _urlConnectivity = new("NetConnectivity", CloudHosts.Connectivity);
    private readonly Promise _ready = new();

    public NetConnectivity() => _urlConnectivity.Connectivity.OnReady += () => _ready.TryResolve();

    public static NetConnectivity Instance => Stage.GetState<NetConnectivity>();

    /// <summary>Resolves when the network is reached for the first time.</summary>
    public static Promise Ready => Instance._ready;

    public static bool IsConnectionAvailable => Instance._urlConnectivity.IsConnectionAvailable;

    public static Action<bool>? OnConnectivityChanged
    {
        get => Instance._urlConnectivity.Connectivity.OnConnectivityChanged;
        set => Instance._urlConnectivity.Connectivity.OnConnectivityChanged = value;
    }

    public void Dispose() => _urlConnectivity.Connectivity.Stop();
}
