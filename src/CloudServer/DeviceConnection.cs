using System.Net.WebSockets;
using System.Threading.Channels;

namespace CloudServer;

/// <summary>The WebSocket of a connected device. Passes its calls to the cloud in order, and sends it answers and
/// notifications.</summary>
internal sealed class DeviceConnection : IDisposable
{
    /// <summary>How many messages may wait to be sent. With more, the connection is closed, and the device starts
    /// over.</summary>
    private const int MaxQueuedMessages = 10_000;

    /// <summary>How many answers may wait to be sent. With more, no further call is read.</summary>
    private const int MaxUnsentAnswers = 8;

    /// <summary>How many bytes of notifications may wait to be sent. With more, the device has to read again what has
    /// changed.</summary>
    private const int MaxUnsentNotificationBytes = 16 << 10;

    /// <summary>The number of bytes that are sent at once. It is small, so that progress can be seen on a slow
    /// line.</summary>
    private const int PartLength = 32 << 10;

    private static readonly DelayLog DelayLog = new();

    private readonly WebSocket _socket;
    private readonly CloudCore _cloud;
    private readonly Caller _caller;
    private readonly MemoryQuota _callMemory;
    private readonly BufferMonitor _buffers;
    private readonly OpenConnection _openConnection;
    private readonly BufferUsage _incomingBuffer;
    private readonly BufferUsage _outgoingBuffer;
    private readonly SemaphoreSlim _answerSent = new(0);
    private int _unsentAnswers;
    private long _unsentNotificationBytes;

    private readonly Channel<Message> _messages = Channel.CreateBounded<Message>(
        new BoundedChannelOptions(MaxQueuedMessages) { SingleReader = true });

    public DeviceConnection(
        WebSocket socket, CloudCore cloud, Caller caller, MemoryQuota callMemory, BufferMonitor buffers,
        OpenConnection openConnection)
    {
        _socket = socket;
        _cloud = cloud;
        _caller = caller;
        _callMemory = callMemory;
        _buffers = buffers;
        _openConnection = openConnection;
        _incomingBuffer = buffers.StartWatching(caller.NetworkAddress, socket.Abort);
        _outgoingBuffer = buffers.StartWatching(caller.NetworkAddress, socket.Abort);
        caller.EventSent += (name, data) =>
            Send(new(() => CloudProtocol.EncodeEvent(name, data), Subscription.LengthOf(data)));
        caller.IsBehind = () => Interlocked.Read(ref _unsentNotificationBytes) > MaxUnsentNotificationBytes;
    }

    /// <summary>Handles the connection until the device disconnects or the cloud ends.</summary>
    public async Task RunAsync(CancellationToken end)
    {
        if (!_cloud.Post(() => _cloud.Connect(_caller)))
            return;
        var sending = SendAllAsync();
        IDisposable? lease = null;
        var previousCall = Task.CompletedTask;
        var length = 0;
        try
        {
            SocketReader reader = new(_socket, CloudProtocol.MaxCallLength, EnterAsync, OnPartReceived);
            while (await reader.ReadAsync(end) is { } frame)
            {
                var id = frame["id"].AsLong;
                Request request = new(
                    _caller, frame["call"].AsText,
                    new(Tree.FromJson(frame["data"]), frame["number"].AsLong, frame["first"].AsLong, length),
                    (answered, answer) => Answer(id, answered, answer));
                _cloud.Dispatcher.Enqueue(request);
                await request.Begun.WaitAsync(end);
                // The reader has called EnterAsync, which has acquired it.
                lease!.Dispose();
                lease = null;
                _openConnection.OnActivity(_caller.GetAccountKey(_cloud.Now));
                // Don't read the next call before it may run: it would only wait in memory.
                previousCall = request.Released;
            }
        }
        catch (Exception error) when (error is WebSocketException or OperationCanceledException or FormatException
            or CloudException)
        {
            // The device has disconnected, or has sent something invalid.
        }
        finally
        {
            lease?.Dispose();
            _cloud.Post(() => _cloud.Disconnect(_caller));
            _messages.Writer.TryComplete();
            _socket.Abort();
            await sending;
        }

        async Task EnterAsync(int bytes)
        {
            // The message is complete.
            _incomingBuffer.EndWaiting();
            _incomingBuffer.Add(-_incomingBuffer.Bytes);
            length = bytes;
            await previousCall.WaitAsync(end);
            while (Volatile.Read(ref _unsentAnswers) >= MaxUnsentAnswers)
                await _answerSent.WaitAsync(end);
            lease = await _callMemory.AcquireAsync(
                _caller.NetworkAddress, bytes, end, _caller.GetAccountKey(_cloud.Now), _caller);
        }
    }

    public void Dispose()
    {
        _buffers.StopWatching(_incomingBuffer);
        _buffers.StopWatching(_outgoingBuffer);
        _answerSent.Dispose();
    }

    /// <summary>Counts a part of a message that isn't complete yet.</summary>
    private void OnPartReceived(int length)
    {
        if (!_incomingBuffer.IsWaiting)
            _incomingBuffer.BeginWaiting();
        _incomingBuffer.AddProgress(length);
        _incomingBuffer.Add(length);
    }

    private void Answer(long id, Request request, Task<object?> answered)
    {
        var store = _cloud.Store;
        try
        {
            var answer = answered.GetAwaiter().GetResult();
            // Devices delete answered calls from their journal, so the change must be on the disk first. Later messages
            // wait as well.
            if (store.WriteCount != request.WriteCountBefore)
                Send(new(static () => []) { FlushTask = store.FlushAsync() });
            Send(new(() => CloudProtocol.EncodeAnswer(id, answer), Tree.EstimateLength(answer))
            {
                IsAnswer = answer is not null,
            });
        }
        catch (RetryLaterException error) when (request.Data.CallNumber > 0)
        {
            // The device has saved the call, and repeats it after reconnecting.
            DelayLog.Report(error.Message);
            _socket.Abort();
        }
        catch (CloudException error) when (!store.IsLost)
        {
            // Counts as an answer, since it may contain a long path.
            Send(new(() => CloudProtocol.EncodeError(id, error), error.Message.Length) { IsAnswer = true });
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
    private void Send(Message message)
    {
        if (message.IsAnswer)
            Interlocked.Increment(ref _unsentAnswers);
        else
            Interlocked.Add(ref _unsentNotificationBytes, message.Size);
        _outgoingBuffer.Add(message.Size);
        if (_messages.Writer.TryWrite(message))
            return;
        _socket.Abort();
    }

    private async Task SendAllAsync()
    {
        await foreach (var message in _messages.Reader.ReadAllAsync())
        {
            try
            {
                if (message.FlushTask is { } onDisk && !await onDisk)
                    _socket.Abort();
                if (_socket.State != WebSocketState.Open || message.FlushTask is not null)
                    continue;
                var frame = message.Encode();
                await SendAsync(frame, CloudProtocol.GetSendFlags(frame, isEvent: !message.IsAnswer));
            }
            catch (Exception error) when (error is WebSocketException or OperationCanceledException
                or ObjectDisposedException)
            {
                _socket.Abort();
            }
            finally
            {
                _outgoingBuffer.Add(-message.Size);
                if (!message.IsAnswer)
                    Interlocked.Add(ref _unsentNotificationBytes, -message.Size);
                else if (Interlocked.Decrement(ref _unsentAnswers) < MaxUnsentAnswers && _answerSent.CurrentCount == 0)
                    _answerSent.Release();
            }
        }
    }

    private async Task SendAsync(byte[] message, WebSocketMessageFlags flags)
    {
        var offset = 0;
        for (; message.Length - offset > PartLength; offset += PartLength)
            await SendPartAsync(message.AsMemory(offset, PartLength), flags & ~WebSocketMessageFlags.EndOfMessage);
        await SendPartAsync(message.AsMemory(offset), flags);
    }

    private async ValueTask SendPartAsync(ReadOnlyMemory<byte> part, WebSocketMessageFlags flags)
    {
        _outgoingBuffer.BeginWaiting(part.Length);
        await _socket.SendAsync(part, WebSocketMessageType.Text, flags, CancellationToken.None);
        _outgoingBuffer.EndWaiting();
    }

    /// <param name="Length">About how many characters the message has.</param>
    private readonly record struct Message(Func<byte[]> Encode, long Length = 0)
    {
        /// <summary>About how many bytes the message takes in memory, even if it is short.</summary>
        public long Size => Length + 500;

        public bool IsAnswer { get; init; }

        /// <summary>A flush to the disk, in place of a message. Later messages wait for it. If it fails, the connection
        /// is closed, since a change was lost.</summary>
        public Task<bool>? FlushTask { get; init; }
    }
}
