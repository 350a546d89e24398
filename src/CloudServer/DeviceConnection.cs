using System.Net.WebSockets;
using System.Threading.Channels;

namespace CloudServer;

/// <summary>One connected device. Its calls reach the cloud in order; answers and news go back as they come.</summary>
internal sealed class DeviceConnection : IDisposable
{
    /// <summary>Whoever doesn't take what is sent is better off with a new connection.</summary>
    private const int MostFrames = 10_000;

    /// <summary>Answers that the device hasn't taken yet. Whoever takes none can't ask for ever more.</summary>
    private const int MostUnsent = 8;

    /// <summary>Bytes that are sent at once: even a slow line should take them soon.</summary>
    private const int Part = 32 << 10;

    private static readonly Delays Delays = new();

    private readonly WebSocket _socket;
    private readonly CloudCore _cloud;
    private readonly Caller _caller;
    private readonly MemoryQuota _calls;
    private readonly ConnectionBuffers _buffers;
    private readonly OpenConnection _open;
    private readonly ConnectionBuffer _arriving;
    private readonly ConnectionBuffer _leaving;
    private readonly SemaphoreSlim _sent = new(0);
    private int _unsent;

    private readonly Channel<Outgoing> _outgoing = Channel.CreateBounded<Outgoing>(
        new BoundedChannelOptions(MostFrames) { SingleReader = true });

    public DeviceConnection(
        WebSocket socket, CloudCore cloud, Caller caller, MemoryQuota calls, ConnectionBuffers buffers,
        OpenConnection open)
    {
        (_socket, _cloud, _caller, _calls, _buffers, _open) = (socket, cloud, caller, calls, buffers, open);
        _arriving = buffers.Begin(caller.Address, socket.Abort);
        _leaving = buffers.Begin(caller.Address, socket.Abort);
        caller.Told += (what, data) => Send(new(() => Frame.OfNews(what, data), Subscription.LengthOf(data)));
    }

    /// <summary>Until the device goes or the cloud ends.</summary>
    public async Task RunAsync(CancellationToken end)
    {
        if (!_cloud.Do(() => _cloud.Enter(_caller)))
            return;
        var sending = SendAllAsync();
        IDisposable? share = null;
        var before = Task.CompletedTask;
        var length = 0;
        try
        {
            SocketReader reader = new(_socket, Frame.MaxCallLength, EnterAsync, Arrive);
            while (await reader.ReadAsync(end) is { } frame)
            {
                var id = frame["id"].AsLong;
                Request request = new(
                    _caller, frame["call"].AsText,
                    new(Tree.FromJson(frame["data"]), frame["number"].AsLong, frame["first"].AsLong, length),
                    (asked, answer) => Answer(id, asked, answer));
                _cloud.Enqueue(request);
                await request.Begun.WaitAsync(end);
                share!.Dispose();
                share = null;
                _open.Hear(_caller.AccountAt(_cloud.Now));
                // What the device asks next would only wait for it in memory.
                before = _caller.IsBusy ? request.Ended : Task.CompletedTask;
            }
        }
        catch (Exception error) when (error is WebSocketException or OperationCanceledException or FormatException
            or CloudException)
        {
            // It went without a word, or says what no device would say.
        }
        finally
        {
            share?.Dispose();
            _cloud.Do(() => _cloud.Leave(_caller));
            _outgoing.Writer.TryComplete();
            _socket.Abort();
            await sending;
        }

        async Task EnterAsync(int bytes)
        {
            // The device has said all that it had to.
            _arriving.GoOn();
            _arriving.Add(-_arriving.Bytes);
            length = bytes;
            await before.WaitAsync(end);
            while (Volatile.Read(ref _unsent) >= MostUnsent)
                await _sent.WaitAsync(end);
            share = await _calls.TakeAsync(_caller.Address, bytes, end, _caller.AccountAt(_cloud.Now), _caller);
        }
    }

    public void Dispose()
    {
        _buffers.End(_arriving);
        _buffers.End(_leaving);
        _sent.Dispose();
    }

    /// <summary>There is more of a message to come.</summary>
    private void Arrive(int length)
    {
        if (!_arriving.IsWaiting)
            _arriving.Wait();
        _arriving.Move(length);
        _arriving.Add(length);
    }

    private void Answer(long id, Request request, Task<object?> answered)
    {
        var store = _cloud.Store;
        try
        {
            var answer = answered.GetAwaiter().GetResult();
            // Devices forget what was answered, so no power cut may take it back. What is sent later waits, too.
            if (store.Writes != request.WritesBefore)
                Send(new(static () => []) { OnDisk = store.OnDiskAsync() });
            Send(new(() => Frame.OfAnswer(id, answer), Tree.LengthOf(answer)) { IsAnswer = answer is not null });
        }
        catch (LaterException error) when (request.Data.CallNumber > 0)
        {
            // The device keeps what it has to say, and comes again with it until it can be written.
            Delays.Tell(error.Message);
            _socket.Abort();
        }
        catch (CloudException error) when (!store.IsLost)
        {
            Send(new(() => Frame.OfFailure(id, error)));
        }
        catch (OperationCanceledException) when (_caller.HasLeft)
        {
            // Nobody waits for it.
        }
        catch (Exception error)
        {
            // Nobody knows whether it was done. The device asks again when it is back.
            if (!store.IsLost)
                LogOutput.WriteException(error, "Answer to a device");
            _socket.Abort();
        }
    }

    /// <summary>What is sent is written out elsewhere: the cloud's thread has better things to do.</summary>
    private void Send(Outgoing message)
    {
        if (message.IsAnswer)
            Interlocked.Increment(ref _unsent);
        _leaving.Add(message.Length);
        if (_outgoing.Writer.TryWrite(message))
            return;
        _socket.Abort();
    }

    private async Task SendAllAsync()
    {
        await foreach (var message in _outgoing.Reader.ReadAllAsync())
            try
            {
                if (message.OnDisk is { } onDisk && !await onDisk)
                    _socket.Abort();
                if (_socket.State != WebSocketState.Open || message.OnDisk is not null)
                    continue;
                var frame = message.Frame();
                await SendAsync(frame, Frame.FlagsOf(frame, isNews: !message.IsAnswer));
            }
            catch (Exception error) when (error is WebSocketException or OperationCanceledException
                or ObjectDisposedException)
            {
                _socket.Abort();
            }
            finally
            {
                _leaving.Add(-message.Length);
                if (message.IsAnswer && Interlocked.Decrement(ref _unsent) < MostUnsent
                    && _sent.CurrentCount == 0)
                    _sent.Release();
            }
    }

    private async Task SendAsync(byte[] message, WebSocketMessageFlags flags)
    {
        var at = 0;
        for (; message.Length - at > Part; at += Part)
            await SendPartAsync(message.AsMemory(at, Part), flags & ~WebSocketMessageFlags.EndOfMessage);
        await SendPartAsync(message.AsMemory(at), flags);
    }

    private async ValueTask SendPartAsync(ReadOnlyMemory<byte> part, WebSocketMessageFlags flags)
    {
        _leaving.Wait(part.Length);
        await _socket.SendAsync(part, WebSocketMessageType.Text, flags, CancellationToken.None);
        _leaving.GoOn();
    }

    /// <param name="Length">Characters that it keeps in memory.</param>
    private readonly record struct Outgoing(Func<byte[]> Frame, long Length = 0)
    {
        public bool IsAnswer { get; init; }

        /// <summary>In place of a message: whether all is there that the next one tells of.</summary>
        public Task<bool>? OnDisk { get; init; }
    }
}
