using System.Net.WebSockets;
using System.Threading.Channels;

namespace CloudServer;

/// <summary>One connected device. Its calls reach the cloud in order; answers and news go back as they come.</summary>
internal sealed class DeviceConnection
{
    /// <summary>Whoever doesn't take what is sent is better off with a new connection.</summary>
    private const int MostFrames = 10_000;

    /// <summary>Of large messages whose end has not come yet.</summary>
    private static readonly Shares Arriving = new(32 << 20);

    private readonly WebSocket _socket;
    private readonly CloudCore _cloud;
    private readonly Caller _caller;
    private readonly Shares _shares;

    /// <summary>What is to be sent, and the room that it takes until then.</summary>
    private readonly Channel<(Func<byte[]> Frame, IDisposable? Room)> _outgoing =
        Channel.CreateBounded<(Func<byte[]>, IDisposable?)>(
            new BoundedChannelOptions(MostFrames) { SingleReader = true });

    public DeviceConnection(WebSocket socket, CloudCore cloud, Caller caller, Shares shares)
    {
        (_socket, _cloud, _caller, _shares) = (socket, cloud, caller, shares);
        caller.Told += (what, data) => Send(() => Frame.OfNews(what, data));
    }

    /// <summary>Until the device goes or the cloud ends.</summary>
    public async Task RunAsync(CancellationToken end)
    {
        if (!_cloud.Do(_caller.Address, () => _cloud.Enter(_caller)))
            return;
        var sending = SendAllAsync();
        IDisposable? share = null;
        var length = 0;
        try
        {
            SocketReader reader = new(
                _socket, Frame.LargestCall,
                async bytes => share = await _shares.TakeAsync(_caller.Address, length = bytes, end),
                () => Arriving.TakeAsync(_caller.Address, Frame.LargestCall, end));
            while (await reader.ReadAsync(end) is { } frame)
            {
                CallData call = new(
                    Tree.FromJson(frame["data"]), frame["number"].AsLong, frame["first"].AsLong, length);
                var (id, name, own) = (frame["id"].AsLong, frame["call"].AsText, share!);
                if (!_cloud.Do(_caller.Address, () => Answer(id, name, call, own)))
                    break;
                share = null;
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
            _cloud.Do(_caller.Address, () => _cloud.Leave(_caller));
            _outgoing.Writer.TryComplete();
            _socket.Abort();
            await sending;
        }
    }

    private async void Answer(long id, string name, CallData call, IDisposable share)
    {
        var room = share;
        try
        {
            var answer = await _cloud.AnswerAsync(_caller, name, call);
            // Whoever takes no answers can't ask for ever more.
            room = null;
            if (answer is LargeAnswer large)
            {
                share.Dispose();
                Send(() => Frame.BeforeAnswer(id), large);
            }
            else
            {
                Send(() => Frame.OfAnswer(id, answer), share);
            }
        }
        catch (LaterException error) when (call.CallNumber > 0)
        {
            // The device keeps what it has to say, and comes again with it until it can be written.
            if (!_caller.HasToWait)
                Log.Warning($"[Server] A device has to wait: {error.Message}");
            _caller.HasToWait = true;
            _socket.Abort();
        }
        catch (CloudException error) when (!_cloud.Store.IsLost)
        {
            Send(() => Frame.OfFailure(id, error));
        }
        catch (Exception error)
        {
            // Nobody knows whether it was done. The device asks again when it is back.
            if (!_cloud.Store.IsLost)
                LogOutput.WriteException(error, "Answer to a device");
            _socket.Abort();
        }
        finally
        {
            room?.Dispose();
        }
    }

    /// <summary>What is sent is written out elsewhere: the cloud's thread has better things to do.</summary>
    private void Send(Func<byte[]> frame, IDisposable? room = null)
    {
        if (_outgoing.Writer.TryWrite((frame, room)))
            return;
        room?.Dispose();
        _socket.Abort();
    }

    private async Task SendAllAsync()
    {
        await foreach (var (frame, room) in _outgoing.Reader.ReadAllAsync())
            using (room)
                try
                {
                    if (_socket.State != WebSocketState.Open)
                        continue;
                    var message = frame();
                    if (room is LargeAnswer { Json: var json })
                        await SendAsync(message, json);
                    else
                        await SendAsync(message, Frame.FlagsOf(message, isNews: room is null));
                }
                catch (Exception error) when (error is WebSocketException or OperationCanceledException
                    or ObjectDisposedException)
                {
                    _socket.Abort();
                }
    }

    /// <summary>It may hold years of progress, which nobody needs in one piece.</summary>
    private async Task SendAsync(byte[] before, Stream json)
    {
        await SendAsync(before, WebSocketMessageFlags.None);
        var part = new byte[1 << 16];
        for (int length; (length = await json.ReadAsync(part)) > 0;)
            await SendAsync(part.AsMemory(0, length), WebSocketMessageFlags.None);
        await SendAsync(Frame.BehindAnswer, WebSocketMessageFlags.EndOfMessage);
    }

    private ValueTask SendAsync(ReadOnlyMemory<byte> part, WebSocketMessageFlags flags) =>
        _socket.SendAsync(part, WebSocketMessageType.Text, flags, CancellationToken.None);
}
