/*
 * Acts as a client of the server over one WebSocket, without storing what it receives.
 * ConnectAsync must come first: it opens the socket, starts the only reading loop and signs in,
 * which sets Own. AskAsync then registers a call under its id and sends it, and ReadAsync finds
 * the call by the id in the answer and completes it. Frames with news belong to no call; they
 * complete the task of NextNews.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net.WebSockets;
using Backend;

namespace Figures;

/// <summary>A device that says what every device says, but keeps nothing: thousands of them fit into one
/// process.</summary>
internal sealed class LightDevice(Uri server) : IDisposable
{
    private readonly ClientWebSocket _socket = new();
    private readonly ConcurrentDictionary<long, Call> _open = [];
    /// <summary>
    /// A WebSocket allows only one outstanding send at a time, while callers may ask concurrently.
    /// </summary>
    private readonly SemaphoreSlim _sending = new(1);
    /// <summary>
    /// Numbers calls and listeners alike: if it is 2, ListenAsync gives the listener 3 and its call
    /// 4.
    /// </summary>
    private long _last;

    /// <summary>
    /// NextNews replaces this source, so its task must be obtained before the change is caused, and
    /// a task from an earlier call no longer completes once replaced.
    /// </summary>
    private TaskCompletionSource _news = new();

    /// <summary>Where this learner's nodes are.</summary>
    public string Own { get; private set; } = "";

    /// <summary>Hears nothing any more.</summary>
    public bool IsDeaf { get; set; }

    /// <summary>Signs in, and listens to some of its own nodes as the application does.</summary>
    public async Task ConnectAsync(int listeners)
    {
        await _socket.ConnectAsync(new Uri(server, CloudProtocol.ConnectPath), CancellationToken.None);
        // Must run before the first question, since answers are only received here. It isn't
        // awaited, because it lasts as long as the connection.
        ReadAsync().LogErrors();
        var secret = Guid.NewGuid().ToString();
        await AskAsync("greet", CallData.MapOf(("secret", secret), ("journal", secret)));
        CallData signed = new(await AskAsync(nameof(Accounts.SignInAnonymouslyAsync), null));
        Own = $"v1/users/{new CallData(signed["user"]).Text("uid")}";
        for (var i = 1; i <= listeners; i++)
            await ListenAsync($"{Own}/node{i}");
    }

    public Task ListenAsync(string path) => AskAsync("default/listen", CallData.MapOf(("id", ++_last), ("path", path)));

    /// <summary>Completes when a node has changed.</summary>
    public Task NextNews() => (_news = new(TaskCreationOptions.RunContinuationsAsynchronously)).Task;

    public Task<TimeSpan> WriteOwnAsync(int node, long value) => WriteAsync($"{Own}/node{node}/value", value);

    /// <summary>How long the answer took.</summary>
    public async Task<TimeSpan> WriteAsync(string path, object? value)
    {
        // Taken before AskAsync, so the result includes waiting for other sends of this device.
        var start = Stopwatch.GetTimestamp();
        List<NodeWrite> writes = [new(path.Split('/'), value)];
        await AskAsync("default/write", CallData.MapOf(("writes", NodeWrite.ToData(writes))), isChange: true);
        return Stopwatch.GetElapsedTime(start);
    }

    /// <summary>Begins a message that never ends.</summary>
    public ValueTask SayHalfAsync(int bytes) => _socket.SendAsync(
        new byte[bytes].AsMemory(), WebSocketMessageType.Text, endOfMessage: false, CancellationToken.None);

    public void Dispose() => _socket.Dispose();

    public async Task<object?> AskAsync(string name, object? data, bool isChange = false)
    {
        Call call = new(name, data, OfflineRule.Fail) { Id = Interlocked.Increment(ref _last) };
        // Only changes carry a number. Each names itself as the lowest unanswered one, whatever
        // else is still open.
        if (isChange)
            call.Number = call.LowestUnanswered = call.Id;
        // Registered before sending, because the answer may arrive before SendAsync returns.
        _open[call.Id] = call;
        await _sending.WaitAsync();
        try
        {
            await _socket.SendAsync(
                CloudProtocol.EncodeCall(call), WebSocketMessageType.Text, endOfMessage: true, CancellationToken.None);
        }
        finally
        {
            _sending.Release();
        }

        return await call.Answer;
    }

    private async Task ReadAsync()
    {
        SocketReader reader = new(_socket, int.MaxValue);
        // IsDeaf is checked between frames, so a read that is already waiting still delivers one
        // more frame.
        while (!IsDeaf && await reader.ReadAsync(CancellationToken.None) is { } frame)
        {
            if (frame.Has("news"))
            {
                // Further news may arrive before NextNews is called again; SetResult would then
                // throw and end the loop.
                _news.TrySetResult();
            }
            else if (_open.TryRemove(frame["id"].AsLong, out var call))
            {
                if (frame.Has("error"))
                    call.Fail(new InvalidOperationException(frame["message"].AsText));
                else
                    call.Finish(Tree.FromJson(frame["value"]));
            }
        }
    }
}
