using System.Net;
using System.Net.Sockets;

namespace Backend.Tests;

/// <summary>Reserves a port of this computer, so that other tests don't get it even while no socket listens
/// there.</summary>
internal sealed class OwnPort : IDisposable
{
    private readonly Socket _place = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);

    public OwnPort()
    {
        _place.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        Number = ((IPEndPoint)_place.LocalEndPoint!).Port;
        // Other systems don't allow another socket to listen on a reserved port.
        if (!OperatingSystem.IsLinux())
            _place.Dispose();
    }

    public int Number { get; }

    public string Address => $"http://127.0.0.1:{Number}";

    public void Dispose() => _place.Dispose();
}
