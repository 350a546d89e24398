using System.Net;
using System.Net.Sockets;

namespace Backend;

/// <summary>Sends HTTP requests to the network.</summary>
internal sealed class NetworkHandler(bool useProxy = true) : DelegatingHandler(
    new SocketsHttpHandler { UseCookies = false, UseProxy = useProxy, ConnectCallback = ConnectAsync })
{
    /// <summary>The time for each address of a host but the last.</summary>
    private static readonly TimeSpan AddressTimeout = TimeSpan.FromSeconds(2);

    protected override async Task<HttpResponseMessage> SendAsync(
        HttpRequestMessage request, CancellationToken cancellationToken)
    {
        try
        {
            return await base.SendAsync(request, cancellationToken);
        }
        catch (HttpRequestException error) when (error.HttpRequestError == HttpRequestError.ProxyTunnelError)
        {
            // The original message contains the proxy's password.
            throw new HttpRequestException(
                error.HttpRequestError, $"This network's proxy doesn't let you reach {request.RequestUri!.Host}.");
        }
    }

    /// <summary>Tries the IPv4 addresses first, since some networks lose all packets to IPv6 addresses.</summary>
    private static async ValueTask<Stream> ConnectAsync(
        SocketsHttpConnectionContext context, CancellationToken cancellation)
    {
        Queue<IPAddress> addresses = new(
            (await Dns.GetHostAddressesAsync(context.DnsEndPoint.Host, cancellation))
            .OrderBy(static address => address.AddressFamily));
        while (true)
        {
            var address = addresses.Dequeue();
            Socket socket = new(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
            using var timeout = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
            if (addresses.Count > 0)
                timeout.CancelAfter(AddressTimeout);
            try
            {
                await socket.ConnectAsync(address, context.DnsEndPoint.Port, timeout.Token);
                return new NetworkStream(socket, ownsSocket: true);
            }
            catch
            {
                socket.Dispose();
                if (addresses.Count == 0 || cancellation.IsCancellationRequested)
                    throw;
            }
        }
    }
}
