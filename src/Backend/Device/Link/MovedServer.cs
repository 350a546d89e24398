using System.Net.WebSockets;

namespace Backend;

/// <summary>Finds out whether a server is one that this device has used at another address. Each address has its own
/// folder on the device, with the session and the changes that wait for the network.</summary>
internal static class MovedServer
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(3);

    /// <summary>Renames the folder of the address that was used last, if the server there was the same. Does nothing if
    /// this device was signed in at the new address before.</summary>
    public static void RenameFolder(CloudOptions options, Uri server)
    {
        var folder = ServerLink.GetServerFolder(options.DeviceFolder, server);
        if (!SavedSession.HasNeverSignedIn(folder))
            return;
        var former = Directory.GetParent(folder)!.GetDirectories()
            .Where(static other => !SavedSession.HasNeverSignedIn(other.FullName))
            .MaxBy(static other => File.GetLastWriteTimeUtc(SavedSession.PathIn(other.FullName)))?.FullName;
        if (former is null || new SavedSession(former) is not { User: { } user, Code: var code })
            return;
        try
        {
            var device = Secrets.Digest(Cloud.ReadSecret(former));
            if (!Task.Run(() => HasSessionAsync(server, device, code)).GetAwaiter().GetResult())
                return;
            Directory.Delete(folder, recursive: true);
            Directory.Move(former, folder);
            Log.Message($"[Cloud] {server.Host} is the server that was in \"{former}\", and knows {user.Uid}.");
        }
        catch (Exception error) when (error is WebSocketException or OperationCanceledException or FormatException
            or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Cloud] It isn't known whether {server.Host} is the server in \"{former}\": {error.Message}");
        }
    }

    /// <summary>Whether a server has a session of this device. Reveals nothing to one that hasn't.</summary>
    private static async Task<bool> HasSessionAsync(Uri server, string device, string code)
    {
        using CancellationTokenSource timeout = new(Timeout);
        using ClientWebSocket socket = new();
        await socket.ConnectAsync(ServerLink.GetConnectUrl(server), timeout.Token);
        var question = Secrets.Create();
        var data = CallData.CreateMap(("device", device), ("question", question));
        await socket.SendAsync(
            CloudProtocol.EncodeCall(new Call("proveSession", data, OfflineRule.Fail) { Id = 1 }),
            WebSocketMessageType.Text, endOfMessage: true, timeout.Token);
        var answer = await new SocketReader(socket, CloudProtocol.MaxCallLength).ReadAsync(timeout.Token);
        return answer?["value"].AsText == Secrets.CreateProof(question, Secrets.Digest(code));
    }
}
