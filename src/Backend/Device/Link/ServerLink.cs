using System.Diagnostics;
using System.Globalization;
using System.Net.WebSockets;
using System.Security.Authentication;

namespace Backend;

/// <summary>The link to a cloud on a server, over a WebSocket. After each loss it reconnects by itself, and unanswered
/// calls are sent again.</summary>
internal sealed class ServerLink : ILink
{
    /// <summary>The longest pause in seconds between two attempts to connect.</summary>
    private const double MaxReconnectSeconds = 4;

    /// <summary>The longest pause in seconds if the server accepts connections but soon closes them, as on a full
    /// disk.</summary>
    private const double MaxRejectedSeconds = 15;

    /// <summary>The lowest factor by which a pause is multiplied. It is random, so that thousands of devices don't
    /// reconnect all at once.</summary>
    private const double MinJitter = 0.25;

    private static readonly TimeSpan ResponseTimeout = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan ShortConnection = TimeSpan.FromSeconds(1);

    /// <summary>The device's side of the connection, which gets the notifications.</summary>
    private readonly Cloud _device;

    private readonly Uri _server;
    private readonly ServerWebClient _web;
    private readonly Dictionary<long, Call> _sent = [];
    private readonly Queue<Call> _outgoing = [];
    private ClientWebSocket? _socket;
    private CancellationTokenSource? _end;
    private bool _isSending;

    public ServerLink(Cloud device, Uri server) =>
        (_device, _server, _web) = (device, server, new ServerWebClient(device.Options, server));

    /// <summary>The error of the last attempt to connect; null after a success.</summary>
    public string? LastError { get; private set; }

    /// <summary>The device's thread. It doesn't poll, since the server sends notifications.</summary>
    public CloudThread Thread { get; } = new();

    /// <summary>Returns the device's folder for a server, and creates it if necessary. Each server has its own, since
    /// none may know the secrets for another.</summary>
    public static string GetServerFolder(string device, Uri server) => Directory.CreateDirectory(
        Path.Combine(device, "servers", $"{server.IdnHost.Replace(':', '-')}-{server.Port}")).FullName;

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
        Disconnect();
    }

    public void Send(Call call)
    {
        _sent[call.Id] = call;
        _outgoing.Enqueue(call);
        if (!_isSending)
            SendAll().LogErrors();
    }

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
        Backoff retryPauses = NewRetryPauses(), rejectedPauses = NewRejectedPauses();
        while (!end.IsCancellationRequested)
        {
            long? connectedAt = null;
            try
            {
                using var socket = await ConnectAsync(end);
                connectedAt = Stopwatch.GetTimestamp();
                SocketReader reader = new(socket, int.MaxValue);
                while (await reader.ReadAsync(end) is { } frame)
                    OnFrame(frame);
            }
            catch (Exception error)
            {
                // After any error there is another attempt. Log a repeated error only once.
                var problem = Describe(error);
                if (problem != LastError && !end.IsCancellationRequested)
                    Log.Warning($"[Cloud] {LastError = problem}");
            }

            if (end.IsCancellationRequested)
                return;
            Disconnect();
            TimeSpan? connectedTime = connectedAt is { } start ? Stopwatch.GetElapsedTime(start) : null;
            var isShort = connectedTime < ShortConnection;
            if (connectedTime is not null)
                retryPauses = NewRetryPauses();
            if (!isShort)
                rejectedPauses = NewRejectedPauses();
            if (connectedTime >= ShortConnection)
                LastError = null;
            // A random part keeps thousands of devices from reconnecting all at once.
            var jitter = MinJitter + (1 - MinJitter) * Random.Shared.NextDouble();
            var pause = (isShort ? rejectedPauses : retryPauses).NextPause();
            await Task.Delay(pause * jitter, end).ContinueWith(static _ => { });
        }
    }

    private static Backoff NewRetryPauses() => new(0.2, MaxReconnectSeconds);

    private static Backoff NewRejectedPauses() => new(0.2, MaxRejectedSeconds);

    private string Describe(Exception error) => error.GetBaseException().Message switch
    {
        _ when error is OperationCanceledException || error.GetBaseException() is ObjectDisposedException =>
            $"{_server.Host} doesn't answer.",
        var message when error is NotSupportedException
            || error.GetBaseException() is HttpRequestException { HttpRequestError: HttpRequestError.ProxyTunnelError } =>
            message,
        // The reason is usually this computer's clock, which may be wrong by years.
        var message when message.Contains("NotTimeValid") => string.Create(
            CultureInfo.InvariantCulture,
            $"{_server.Host}: its certificate isn't for {DateTime.Today:d MMMM yyyy}. Is this computer's date right?"),
        _ when error.GetBaseException() is AuthenticationException =>
            $"{_server.Host}: its certificate isn't trusted here. Does this Wi-Fi want you to log in first?",
        var message => $"{_server.Host}: {message}",
    };

    private async Task<ClientWebSocket> ConnectAsync(CancellationToken end)
    {
        ClientWebSocket socket = new();
        socket.Options.DangerousDeflateOptions = CloudProtocol.Compression;
        socket.Options.CollectHttpResponseDetails = true;
        socket.Options.KeepAliveInterval = socket.Options.KeepAliveTimeout = ResponseTimeout;
        if (_device.Options.OperatorKey is { } key)
            socket.Options.SetRequestHeader(CloudProtocol.OperatorHeader, key);
        UriBuilder address = new(new Uri(_server, CloudProtocol.ConnectPath));
        address.Scheme = address.Scheme == Uri.UriSchemeHttps ? Uri.UriSchemeWss : Uri.UriSchemeWs;
        using HttpMessageInvoker network = new(new NetworkHandler(useProxy: !_server.IsLoopback));
        using var timeout = CancellationTokenSource.CreateLinkedTokenSource(end);
        timeout.CancelAfter(ResponseTimeout);
        try
        {
            await socket.ConnectAsync(address.Uri, network, timeout.Token);
            // The connection may have been closed meanwhile.
            end.ThrowIfCancellationRequested();
            if (ProtocolVersion.FindMismatch(ReadVersion(socket)) is { } problem)
            {
                _device.ReportOutdated(problem);
                throw new NotSupportedException(problem);
            }
        }
        catch
        {
            socket.Dispose();
            throw;
        }

        _socket = socket;
        _device.Options.SaveServerUrl();
        _device.OnConnected();
        return socket;
    }

    private static string? ReadVersion(ClientWebSocket socket)
    {
        var version = socket.HttpResponseHeaders?.GetValueOrDefault(ProtocolVersion.Header)?.FirstOrDefault();
        // Free the headers, which would stay in memory as long as the connection.
        socket.HttpResponseHeaders = null;
        return version;
    }

    private void Disconnect()
    {
        _socket?.Abort();
        _socket = null;
        // The queue of calls still has all unanswered ones, and sends them again after reconnecting.
        _sent.Clear();
        _outgoing.Clear();
        _device.OnDisconnected();
    }

    /// <summary>Sends the queued calls one by one. Each is serialised just before, so that the thread can do other jobs
    /// in between.</summary>
    private async Task SendAll()
    {
        _isSending = true;
        while (_socket is { } socket && _outgoing.TryDequeue(out var call))
        {
            try
            {
                var frame = CloudProtocol.EncodeCall(call);
                if (frame.Length > CloudProtocol.MaxCallLength)
                {
                    _sent.Remove(call.Id);
                    call.Fail(new CloudException(CloudError.InvalidArgument, "The call is too long for the server."));
                    continue;
                }

                await socket.SendAsync(
                    frame, WebSocketMessageType.Text, CloudProtocol.GetSendFlags(frame), CancellationToken.None);
            }
            catch (Exception error) when (error is WebSocketException or ObjectDisposedException
                or OperationCanceledException)
            {
                // The loop that reads from the socket then reconnects.
                socket.Abort();
            }
        }

        _isSending = false;
    }

    private void OnFrame(JsonNode frame)
    {
        if (frame.Has("news"))
            _device.OnEvent(frame["news"].AsText, Tree.FromJson(frame["data"]));
        else if (!_sent.Remove(frame["id"].AsLong, out var call))
            return;
        else if (frame.Has("error"))
            FailOrArchive(call, new CloudException((CloudError)frame["error"].AsInt, frame["message"].AsText));
        else
            call.Complete(Tree.FromJson(frame["value"]));
    }

    /// <summary>Fails a call. If it is a change of a user who has signed out meanwhile, saves it until they sign in
    /// again.</summary>
    private void FailOrArchive(Call call, CloudException error)
    {
        if (error.Code == CloudError.PermissionDenied &&
            _device.ChangeArchive?.TryAdd(call, _device.Accounts) == true)
        {
            call.Complete(null);
        }
        else
        {
            call.Fail(error);
        }
    }
}
