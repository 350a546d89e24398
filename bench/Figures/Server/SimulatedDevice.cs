/*
 * Plays one signed-in client, light enough for load tests because answers go to the caller and are
 * not kept. ConnectAsync has to finish before anything else, since it opens the socket, starts
 * ReadAsync and learns OwnPath. Requests and answers are matched through _open: CallAsync adds an
 * entry and awaits it, and ReadAsync removes and completes it. Notifications take another path,
 * through the single source _news.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net.WebSockets;
using Backend;

namespace Figures;

/// <summary>A device that speaks the cloud protocol, but stores nothing. Thousands of them fit into one
/// process.</summary>
internal sealed class SimulatedDevice(Uri server) : IDisposable
{
    private readonly ClientWebSocket _socket = new();
    /// <summary>
    /// Holds the calls without an answer yet. Callers add and the reading loop removes, possibly at
    /// the same time.
    /// </summary>
    private readonly ConcurrentDictionary<long, Call> _open = [];
    /// <summary>
    /// Lets one message out at a time, because a WebSocket doesn't support overlapping sends.
    /// </summary>
    private readonly SemaphoreSlim _sending = new(1);
    private long _last;

    /// <summary>
    /// Holds just the latest waiter: WaitForNotification puts a new source here, so call it before
    /// causing the change and don't have two callers wait at once.
    /// </summary>
    private TaskCompletionSource _news = new();

    /// <summary>The path of this learner's nodes.</summary>
    public string OwnPath { get; private set; } = "";

    /// <summary>Whether the device no longer reads from its socket.</summary>
    public bool HasStoppedReading { get; set; }

    /// <summary>Signs in, and listens to some of its own nodes as the application does.</summary>
    public async Task ConnectAsync(int listeners)
    {
        await _socket.ConnectAsync(new Uri(server, CloudProtocol.ConnectPath), CancellationToken.None);
        // Started after connecting, as reading needs an open socket, and before the first call,
        // whose answer would otherwise not be received.
        ReadAsync().LogErrors();
        var secret = Guid.NewGuid().ToString();
        await CallAsync("greet", CallData.CreateMap(("secret", secret), ("journal", secret)));
        CallData signed = new(await CallAsync(nameof(Accounts.SignInAnonymouslyAsync), null));
        // Known only from the answer to the sign-in; paths built from OwnPath earlier would lack
        // the user.
        OwnPath = $"v1/users/{new CallData(signed["user"]).GetText("uid")}";
        for (var i = 1; i <= listeners; i++)
            await ListenAsync($"{OwnPath}/node{i}");
    }

    /// <summary>
    /// Takes two numbers from _last, one for the listener and the next for the call itself.
    /// </summary>
    public Task ListenAsync(string path) =>
        CallAsync("default/listen", CallData.CreateMap(("id", ++_last), ("path", path)));

    /// <summary>Completes when a node has changed.</summary>
    public Task WaitForNotification() => (_news = new(TaskCreationOptions.RunContinuationsAsynchronously)).Task;

    public Task<TimeSpan> WriteOwnAsync(int node, long value) => WriteAsync($"{OwnPath}/node{node}/value", value);

    /// <summary>Writes a value, and returns the response time.</summary>
    public async Task<TimeSpan> WriteAsync(string path, object? value)
    {
        // The time runs from before the message is encoded until its answer is processed,
        // including any wait for _sending.
        var start = Stopwatch.GetTimestamp();
        List<NodeWrite> writes = [new(path.Split('/'), value)];
        await CallAsync("default/write", CallData.CreateMap(("writes", NodeWrite.ToData(writes))), isChange: true);
        return Stopwatch.GetElapsedTime(start);
    }

    /// <summary>Sends the beginning of a message, and never its end.</summary>
    public ValueTask SendIncompleteMessageAsync(int bytes) => _socket.SendAsync(
        new byte[bytes].AsMemory(), WebSocketMessageType.Text, endOfMessage: false, CancellationToken.None);

    public void Dispose() => _socket.Dispose();

    public async Task<object?> CallAsync(string name, object? data, bool isChange = false)
    {
        Call call = new(name, data, OfflineRule.Fail) { Id = Interlocked.Increment(ref _last) };
        // Call.Id serves as the number of the change, too, so numbers rise within a device but
        // have gaps where other calls lie between.
        if (isChange)
            call.Number = call.LowestUnanswered = call.Id;
        // Must precede sending: ReadAsync ignores answers whose id it doesn't find.
        _open[call.Id] = call;
        await _sending.WaitAsync();
        try
        {
            await _socket.SendAsync(
                CloudProtocol.EncodeCall(call), WebSocketMessageType.Text, endOfMessage: true, CancellationToken.None);
        }
        finally
        {
            // Released once the message is sent, not when it is answered, so many calls can be
            // open together.
            _sending.Release();
        }

        return await call.Answer;
    }

    private async Task ReadAsync()
    {
        SocketReader reader = new(_socket, int.MaxValue);
        // Ends when no frame comes any more, or after the current frame once HasStoppedReading is
        // set; the socket stays open in that case.
        while (!HasStoppedReading && await reader.ReadAsync(CancellationToken.None) is { } frame)
        {
            if (frame.Has("news"))
            {
                // Does nothing if the source is already completed, as happens when several
                // notifications follow one wait.
                _news.TrySetResult();
            }
            else if (_open.TryRemove(frame["id"].AsLong, out var call))
            {
                if (frame.Has("error"))
                    call.Fail(new InvalidOperationException(frame["message"].AsText));
                else
                    call.Complete(Tree.FromJson(frame["value"]));
            }
        }
    }
}
