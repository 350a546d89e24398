/*
 * Finds a free TCP port by binding a socket to port 0, for which the system chooses one.
 */
using System.Net;
using System.Net.Sockets;

namespace CloudServer.Tests;

internal static class Ports
{
    public static int Free()
    {
        using Socket socket = new(SocketType.Stream, ProtocolType.Tcp);
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return ((IPEndPoint)socket.LocalEndPoint!).Port;
    }
}
