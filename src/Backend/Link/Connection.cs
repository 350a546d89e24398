using System.Diagnostics;
using System.Globalization;
using System.Net.WebSockets;

namespace Backend;

/// <summary>The cloud is a server. The connection comes back by itself, and what was not answered goes out
/// again.</summary>
internal sealed class Connection : ILink
{
    /// <summary>Whoever waits for their server to be back finds it within a few seconds.</summary>
    private const double LongestPause = 4;

    /// <summary>Of a server that is there, but lets its devices go, as where its disk is full. It shouldn't have to
    /// greet all of them again and again.</summary>
    private const double LongestRest = 15;

    /// <summary>Of each pause, so much is the same for all.</summary>
    private const double LeastPart = 0.25;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan ShortVisit = TimeSpan.FromSeconds(1);

    private readonly Cloud _device;
    private readonly Uri _server;
    private readonly ServerWeb _web;
    private readonly Dictionary<long, Call> _sent = [];
    private readonly Queue<Call> _outgoing = [];
    private ClientWebSocket? _socket;
    private CancellationTokenSource? _end;
    private bool _isSending;

    public Connection(Cloud device, Uri server) =>
        (_device, _server, _web) = (device, server, new ServerWeb(device.Options, server));

    /// <summary>What was in the way at the last try.</summary>
    public string? Trouble { get; private set; }

    /// <summary>The server tells everything by itself.</summary>
    public CloudThread Thread { get; } = new();

    /// <summary>Whether that is a server and no file.</summary>
    public static bool IsAddress(string place, out Uri server)
    {
        server = null!;
        // To read the place of a file as an address takes longer than one would think.
        if (!place.Contains(Uri.SchemeDelimiter) || !Uri.TryCreate(place, UriKind.Absolute, out server!)
            || !server.Scheme.StartsWith(Uri.UriSchemeHttp, StringComparison.Ordinal))
            return false;
        // Passwords and progress go this way.
        return server.Scheme == Uri.UriSchemeHttps || server.IsLoopback
            ? true
            : throw new CloudException(CloudError.InvalidArgument, $"The address \"{place}\" must begin with https.");
    }

    /// <summary>What a server is told to remember a device by is no other's business.</summary>
    public static string FolderOf(string device, Uri server) => Directory.CreateDirectory(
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
        Lose();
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
        Backoff pauses = NewPauses(), rests = NewRests();
        while (!end.IsCancellationRequested)
        {
            long? begun = null;
            try
            {
                using var socket = await ConnectAsync(end);
                begun = Stopwatch.GetTimestamp();
                SocketReader reader = new(socket, int.MaxValue);
                while (await reader.ReadAsync(end) is { } frame)
                    Hear(frame);
            }
            catch (Exception error)
            {
                // Whatever it was, there will be another try. The same need not be told twice.
                var trouble = Explain(error);
                if (trouble != Trouble && !end.IsCancellationRequested)
                    Log.Warning($"[Cloud] {Trouble = trouble}");
            }

            if (end.IsCancellationRequested)
                return;
            Lose();
            TimeSpan? visit = begun is { } start ? Stopwatch.GetElapsedTime(start) : null;
            var isShort = visit < ShortVisit;
            (pauses, rests) = (visit is null ? pauses : NewPauses(), isShort ? rests : NewRests());
            if (visit >= ShortVisit)
                Trouble = null;
            // Thousands of devices that were cut off together come back one by one.
            var part = LeastPart + (1 - LeastPart) * Random.Shared.NextDouble();
            await Task.Delay((isShort ? rests : pauses).Next() * part, end).ContinueWith(static _ => { });
        }
    }

    private static Backoff NewPauses() => new(0.2, LongestPause);

    private static Backoff NewRests() => new(0.2, LongestRest);

    private string Explain(Exception error) => error.GetBaseException().Message switch
    {
        _ when error is OperationCanceledException => $"{_server.Host} doesn't answer.",
        var message when error is NotSupportedException => message,
        // Seldom by the server's fault: an old computer may begin years back each morning.
        var message when message.Contains("NotTimeValid") => string.Create(
            CultureInfo.InvariantCulture,
            $"{_server.Host}: its certificate isn't for {DateTime.Today:d MMMM yyyy}. Is this computer's date right?"),
        var message => $"{_server.Host}: {message}",
    };

    private async Task<ClientWebSocket> ConnectAsync(CancellationToken end)
    {
        ClientWebSocket socket = new();
        socket.Options.DangerousDeflateOptions = Frame.Packing;
        socket.Options.CollectHttpResponseDetails = true;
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
            // Somebody may have closed the way just then.
            end.ThrowIfCancellationRequested();
            if (Understanding.Trouble(ToldBy(socket)) is { } trouble)
            {
                _device.FindOutdated(trouble);
                throw new NotSupportedException(trouble);
            }
        }
        catch
        {
            socket.Dispose();
            throw;
        }

        _socket = socket;
        _device.Options.KeepAddress();
        _device.Connected();
        return socket;
    }

    private static string? ToldBy(ClientWebSocket socket)
    {
        var told = socket.HttpResponseHeaders?.GetValueOrDefault(Understanding.Header)?.FirstOrDefault();
        // It would be kept as long as the connection.
        socket.HttpResponseHeaders = null;
        return told;
    }

    private void Lose()
    {
        _socket?.Abort();
        _socket = null;
        _sent.Clear();
        _outgoing.Clear();
        _device.Disconnected();
    }

    /// <summary>Each is written out when its turn comes: the thread has other things to do meanwhile.</summary>
    private async Task SendAll()
    {
        _isSending = true;
        while (_socket is { } socket && _outgoing.TryDequeue(out var call))
            try
            {
                var frame = Frame.OfCall(call);
                if (frame.Length > Frame.MaxCallLength)
                {
                    _sent.Remove(call.Id);
                    call.Fail(new CloudException(CloudError.InvalidArgument, "That is too much at once."));
                    continue;
                }

                await socket.SendAsync(
                    frame, WebSocketMessageType.Text, Frame.FlagsOf(frame), CancellationToken.None);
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
            Refuse(call, new CloudException((CloudError)frame["error"].AsInt, frame["message"].AsText));
        else
            call.Finish(Tree.FromJson(frame["value"]));
    }

    /// <summary>What the learner did who was here before is not lost.</summary>
    private void Refuse(Call call, CloudException error)
    {
        if (error.Code == CloudError.PermissionDenied &&
            _device.Shelf?.Keep(call, _device.Accounts) == true)
            call.Finish(null);
        else
            call.Fail(error);
    }
}
