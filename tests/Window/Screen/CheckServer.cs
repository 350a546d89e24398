/*
 * Answers the connectivity checks of a program under test over plain HTTP. The constructor starts
 * a loop that serves one connection after another, Arguments points the program to it, and IsOpen
 * decides between success and refusal. Dispose ends the loop.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Backend;

namespace Window.Tests;

/// <summary>A local server for the program's connectivity checks, which can also refuse them.</summary>
public sealed class CheckServer : IDisposable
{
    /// <summary>
    /// Port 0 lets the system choose a free port, which Arguments reads back from the listener.
    /// </summary>
    private readonly TcpListener _listener = new(IPAddress.Loopback, 0);

    public CheckServer()
    {
        _listener.Start();
        _ = Serve();
    }

    /// <summary>
    /// Volatile because the test sets it while the serving loop reads it, possibly on another
    /// thread. A change applies from the next answer on.
    /// </summary>
    public volatile bool IsOpen;

    /// <summary>The options that direct all connectivity checks of a program to this server.</summary>
    public IEnumerable<string> Arguments => CloudHosts.Connectivity.SelectMany(
        check => new[] { "--server", $"{new Uri(check.Address).Host}=http://{_listener.LocalEndpoint}" });

    /// <summary>
    /// Makes the pending accept throw, which is the loop's only regular way out.
    /// </summary>
    public void Dispose() => _listener.Dispose();

    private async Task Serve()
    {
        try
        {
            while (true)
            {
                using var client = await _listener.AcceptTcpClientAsync();
                await using var stream = client.GetStream();
                using StreamReader request = new(stream);
                // The second word of a request line such as "GET /check HTTP/1.1" is the path.
                var path = (await request.ReadLineAsync())?.Split(' ')[1];
                while (!string.IsNullOrEmpty(await request.ReadLineAsync())) { }
                var body = CloudHosts.Connectivity.First(c => new Uri(c.Address).AbsolutePath == path).Body;
                var status = IsOpen ? "200 OK" : "503 Service Unavailable";
                await stream.WriteAsync(Encoding.ASCII.GetBytes(
                    $"HTTP/1.1 {status}\r\nContent-Length: {body.Length}\r\nConnection: close\r\n\r\n{body}"));
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException)
        {
            // The test is over.
        }
    }
}
