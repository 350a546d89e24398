using System.Net.WebSockets;

namespace Backend;

/// The cloud is a server. The connection comes back by itself, and what was not answered goes out again.
internal sealed class Connection : ILink
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    private readonly Cloud _device;
    private readonly Uri _server;
    private readonly ServerWeb _web;
    private readonly Dictionary<long, Call> _sent = [];
    private readonly Queue<byte[]> _outgoing = [];
    private ClientWebSocket? _socket;
    private CancellationTokenSource? _end;
    private bool _isSending;

    public Connection(Cloud device, Uri server)
    {
        // Passwords and progress go this way.
        if (server.Scheme != Uri.UriSchemeHttps && !server.IsLoopback)
            throw new CloudException(CloudError.InvalidArgument, $"\"{server}\" must begin with https.");
        (_device, _server, _web) = (device, server, new ServerWeb(device.Options, server));
    }

    public static bool IsAddress(string place, out Uri server) =>
        Uri.TryCreate(place, UriKind.Absolute, out server!) &&
        (server.Scheme == Uri.UriSchemeHttp || server.Scheme == Uri.UriSchemeHttps);

    public void Open()
    {
        if (_end is not null)
            return;
        _end = new CancellationTokenSource();
        StayConnected(_end.Token).LogErrors();
    }

    public void Close()
    {
        _end?.Cancel();
        _end = null;
        Lose();
    }

    public void Send(Call call)
    {
        var frame = Frame.OfCall(call);
        if (frame.Length > Frame.LargestCall)
        {
            call.Fail(new CloudException(CloudError.InvalidArgument, "That is too much at once."));
            return;
        }

        _sent[call.Id] = call;
        _outgoing.Enqueue(frame);
        if (!_isSending)
            SendAll().LogErrors();
    }

    public bool Look() => false;

    public Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation) =>
        _web.SendAsync(request, cancellation);

    public void Dispose()
    {
        _end?.Cancel();
        _socket?.Dispose();
        _web.Dispose();
    }

    private async Task StayConnected(CancellationToken end)
    {
        Pauses pauses = new(0.2, 10);
        while (!end.IsCancellationRequested)
        {
            try
            {
                using var socket = await ConnectAsync(end);
                pauses = new(0.2, 10);
                SocketReader reader = new(socket, int.MaxValue);
                while (await reader.ReadAsync(end) is { } frame)
                    Hear(frame);
            }
            catch (Exception error) when (error is WebSocketException or OperationCanceledException or FormatException
                or CloudException)
            {
                // Whatever it was, there will be another try.
            }

            if (end.IsCancellationRequested)
                return;
            Lose();
            // Thousands of devices that were cut off together come back one by one.
            await Task.Delay(pauses.Next() * (0.5 + Random.Shared.NextDouble()), end).ContinueWith(static _ => { });
        }
    }

    private async Task<ClientWebSocket> ConnectAsync(CancellationToken end)
    {
        ClientWebSocket socket = new();
        socket.Options.KeepAliveInterval = socket.Options.KeepAliveTimeout = Patience;
        if (_device.Options.OperatorKey is { } key)
            socket.Options.SetRequestHeader(Frame.OperatorHeader, key);
        UriBuilder address = new(new Uri(_server, Frame.ConnectPath));
        address.Scheme = address.Scheme == Uri.UriSchemeHttps ? Uri.UriSchemeWss : Uri.UriSchemeWs;
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(end);
        patience.CancelAfter(Patience);
        try
        {
            await socket.ConnectAsync(address.Uri, patience.Token);
        }
        catch
        {
            socket.Dispose();
            throw;
        }

        _socket = socket;
        _device.Connected();
        return socket;
    }

    private void Lose()
    {
        _socket?.Abort();
        _socket = null;
        _sent.Clear();
        _outgoing.Clear();
        _device.Disconnected();
    }

    private async Task SendAll()
    {
        _isSending = true;
        while (_socket is { } socket && _outgoing.TryDequeue(out var frame))
            try
            {
                await socket.SendAsync(frame, WebSocketMessageType.Text, endOfMessage: true, CancellationToken.None);
            }
            catch (Exception error) when (error is WebSocketException or ObjectDisposedException
                or OperationCanceledException)
            {
                // Whoever reads from it notices too.
                socket.Abort();
            }

        _isSending = false;
    }

    private void Hear(JsonNode frame)
    {
        if (frame.Has("news"))
            _device.Hear(frame["news"].AsText, Tree.FromJson(frame["data"]));
        else if (!_sent.Remove(frame["id"].AsLong, out var call))
            return;
        else if (frame.Has("error"))
            call.Fail(new CloudException((CloudError)frame["error"].AsInt, frame["message"].AsText));
        else
            call.Finish(Tree.FromJson(frame["value"]));
    }
}
