using System.Net.WebSockets;
using System.Threading.Channels;

namespace CloudServer;

/// <summary>The WebSocket of a connected device. Passes its calls to the cloud in order, and sends it answers and
/// notifications.</summary>
internal sealed class DeviceConnection : IDisposable
{
    /// <summary>How many messages may wait to be sent. With more, the connection is closed, and the device begins
    /// anew.</summary>
    private const int MaxQueuedFrames = 10_000;

    /// <summary>How many answers may wait to be sent. With more, no further call is read.</summary>
    private const int MaxUnsentAnswers = 8;

    /// <summary>The number of bytes that are sent at once. It is small, so that progress can be seen on a slow
    /// line.</summary>
    private const int PartLength = 32 << 10;

    private static readonly DelayLog DelayLog = new();

    private readonly WebSocket _socket;
    private readonly CloudCore _cloud;
    private readonly Caller _caller;
    private readonly MemoryQuota _calls;
    private readonly ConnectionBuffers _buffers;
    private readonly OpenConnection _open;
    private readonly ConnectionBuffer _incoming;
    private readonly ConnectionBuffer _outgoingBuffer;
    private readonly SemaphoreSlim _sent = new(0);
    private int _unsent;

    private readonly Channel<Outgoing> _outgoing = Channel.CreateBounded<Outgoing>(
        new BoundedChannelOptions(MaxQueuedFrames) { SingleReader = true });

    public DeviceConnection(
        WebSocket socket, CloudCore cloud, Caller caller, MemoryQuota calls, ConnectionBuffers buffers,
        OpenConnection open)
    {
        (_socket, _cloud, _caller, _calls, _buffers, _open) = (socket, cloud, caller, calls, buffers, open);
        _incoming = buffers.Begin(caller.Address, socket.Abort);
        _outgoingBuffer = buffers.Begin(caller.Address, socket.Abort);
        caller.EventSent += (what, data) => Send(new(() => Frame.OfEvent(what, data), Subscription.LengthOf(data)));
    }

    /// <summary>Handles the connection until the device disconnects or the cloud ends.</summary>
    public async Task RunAsync(CancellationToken end)
    {
        if (!_cloud.Post(() => _cloud.Connect(_caller)))
            return;
        var sending = SendAllAsync();
        IDisposable? share = null;
        var before = Task.CompletedTask;
        var length = 0;
        try
        {
            SocketReader reader = new(_socket, Frame.MaxCallLength, EnterAsync, OnPartReceived);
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
                _open.OnActivity(_caller.AccountAt(_cloud.Now));
                // Don't read the next call before this one has ended: it would only wait in memory.
                before = _caller.IsBusy ? request.Ended : Task.CompletedTask;
            }
        }
        catch (Exception error) when (error is WebSocketException or OperationCanceledException or FormatException
            or CloudException)
        {
            // The device has disconnected, or has sent something invalid.
        }
        finally
        {
            share?.Dispose();
            _cloud.Post(() => _cloud.Disconnect(_caller));
            _outgoing.Writer.TryComplete();
            _socket.Abort();
            await sending;
        }

        async Task EnterAsync(int bytes)
        {
            // The message is complete.
            _incoming.EndWaiting();
            _incoming.Add(-_incoming.Bytes);
            length = bytes;
            await before.WaitAsync(end);
            while (Volatile.Read(ref _unsent) >= MaxUnsentAnswers)
                await _sent.WaitAsync(end);
            share = await _calls.AcquireAsync(_caller.Address, bytes, end, _caller.AccountAt(_cloud.Now), _caller);
        }
    }

    public void Dispose()
    {
        _buffers.End(_incoming);
        _buffers.End(_outgoingBuffer);
        _sent.Dispose();
    }

    /// <summary>Counts a part of a message that isn't complete yet.</summary>
    private void OnPartReceived(int length)
    {
        if (!_incoming.IsWaiting)
            _incoming.BeginWaiting();
        _incoming.AddProgress(length);
        _incoming.Add(length);
    }

    private void Answer(long id, Request request, Task<object?> answered)
    {
        var store = _cloud.Store;
        try
        {
            var answer = answered.GetAwaiter().GetResult();
            // Devices delete answered calls from their journal, so the change must be on the disk first. Later messages
            // wait as well.
            if (store.Writes != request.WritesBefore)
                Send(new(static () => []) { OnDisk = store.FlushAsync() });
            Send(new(() => Frame.OfAnswer(id, answer), Tree.LengthOf(answer)) { IsAnswer = answer is not null });
        }
        catch (RetryLaterException error) when (request.Data.CallNumber > 0)
        {
            // The device has saved the call, and repeats it after reconnecting.
            DelayLog.Report(error.Message);
            _socket.Abort();
        }
        catch (CloudException error) when (!store.IsLost)
        {
            Send(new(() => Frame.OfFailure(id, error)));
        }
        catch (OperationCanceledException) when (_caller.IsDisconnected)
        {
            // The device has disconnected.
        }
        catch (Exception error)
        {
            // It isn't known whether the call was carried out, so let the device reconnect and repeat it.
            if (!store.IsLost)
                LogOutput.WriteException(error, "Answer to a device");
            _socket.Abort();
        }
    }

    /// <summary>Queues a message. It is serialised on another thread than the cloud's.</summary>
    private void Send(Outgoing message)
    {
        if (message.IsAnswer)
            Interlocked.Increment(ref _unsent);
        _outgoingBuffer.Add(message.Length);
        if (_outgoing.Writer.TryWrite(message))
            return;
        _socket.Abort();
    }

    private async Task SendAllAsync()
    {
        await foreach (var message in _outgoing.Reader.ReadAllAsync())
        {
            try
            {
                if (message.OnDisk is { } onDisk && !await onDisk)
                    _socket.Abort();
                if (_socket.State != WebSocketState.Open || message.OnDisk is not null)
                    continue;
                var frame = message.Encode();
                await SendAsync(frame, Frame.FlagsOf(frame, isNews: !message.IsAnswer));
            }
            catch (Exception error) when (error is WebSocketException or OperationCanceledException
                or ObjectDisposedException)
            {
                _socket.Abort();
            }
            finally
            {
                _outgoingBuffer.Add(-message.Length);
                if (message.IsAnswer && Interlocked.Decrement(ref _unsent) < MaxUnsentAnswers
                    && _sent.CurrentCount == 0)
                {
                    _sent.Release();
                }
            }
        }
    }

    private async Task SendAsync(byte[] message, WebSocketMessageFlags flags)
    {
        var at = 0;
        for (; message.Length - at > PartLength; at += PartLength)
            await SendPartAsync(message.AsMemory(at, PartLength), flags & ~WebSocketMessageFlags.EndOfMessage);
        await SendPartAsync(message.AsMemory(at), flags);
    }

    private async ValueTask SendPartAsync(ReadOnlyMemory<byte> part, WebSocketMessageFlags flags)
    {
        _outgoingBuffer.BeginWaiting(part.Length);
        await _socket.SendAsync(part, WebSocketMessageType.Text, flags, CancellationToken.None);
        _outgoingBuffer.EndWaiting();
    }

    /// <param name="Length">About how many characters the message takes in memory.</param>
    private readonly record struct Outgoing(Func<byte[]> Encode, long Length = 0)
    {
        public bool IsAnswer { get; init; }

        /// <summary>A flush to the disk, in place of a message. Later messages wait for it. If it fails, the connection
        /// is closed, since a change was lost.</summary>
        public Task<bool>? OnDisk { get; init; }
    }
}
