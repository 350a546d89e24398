/*
 * Stands between devices and a server on the local computer, and passes bytes on in both
 * directions after a fixed delay, so a round trip takes twice that delay longer. The constructor
 * starts listening at once, and clients then connect to Address. Each accepted connection gets its
 * own connection to the server and two independent relays, one for each direction.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Threading.Channels;

namespace Figures;

/// <summary>Relays connections to a server, and delays all data as a long distance does.</summary>
internal sealed class DistantServer : IDisposable
{
    /// <summary>
    /// Port 0 lets the system choose a free port, which Address can read only after Start.
    /// </summary>
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    private readonly Uri _server;
    private readonly TimeSpan _delay;

    /// <param name="delay">The delay in each direction.</param>
    public DistantServer(Uri server, TimeSpan delay)
    {
        (_server, _delay) = (server, delay);
        _listener.Start();
        AcceptAsync().LogErrors();
    }

    public string Address => $"http://localhost:{((IPEndPoint)_listener.LocalEndpoint).Port}";

    public void Dispose() => _listener.Dispose();

    private async Task AcceptAsync()
    {
        while (true)
        {
            TcpClient device;
            try
            {
                device = await _listener.AcceptTcpClientAsync();
            }
            catch (Exception error) when (error is SocketException or ObjectDisposedException)
            {
                // The relay has ended.
                return;
            }

            TcpClient server = new(_server.Host, _server.Port);
            // Without this, small writes could be held back to be merged, which would add to the
            // intended delay.
            device.NoDelay = server.NoDelay = true;
            RelayAsync(device.GetStream(), server.GetStream()).LogErrors();
            RelayAsync(server.GetStream(), device.GetStream()).LogErrors();
        }
    }

    private async Task RelayAsync(NetworkStream from, NetworkStream to)
    {
        // Unbounded, so that reading goes on while earlier parts are still held back, and TryWrite
        // succeeds until the channel is completed.
        var parts = Channel.CreateUnbounded<(long Time, byte[] Bytes)>();
        var writing = WriteAsync();
        // Reused for each read, so the range taken from it must be a copy, as it is for arrays.
        var buffer = new byte[64 << 10];
        try
        {
            while (await from.ReadAsync(buffer) is > 0 and var count)
                parts.Writer.TryWrite((Stopwatch.GetTimestamp(), buffer[..count]));
        }
        catch (IOException)
        {
            // The connection was closed.
        }

        // Also reached after a failed read: the parts already received are still written, and then
        // WriteAsync ends.
        parts.Writer.Complete();
        await writing;

        async Task WriteAsync()
        {
            try
            {
                await foreach (var (time, bytes) in parts.Reader.ReadAllAsync())
                {
                    // Counts from the arrival of a part, so delays don't add up. With 50 ms, parts
                    // arriving at 0 and 10 ms leave at about 50 and 60 ms.
                    if (_delay - Stopwatch.GetElapsedTime(time) is { Ticks: > 0 } timeLeft)
                        await Task.Delay(timeLeft);
                    await to.WriteAsync(bytes);
                }
            }
            catch (IOException)
            {
                // The connection was closed.
            }

            // Passes the end of the connection on to the other side.
            to.Close();
        }
    }
}
