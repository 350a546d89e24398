/*
 * Imitates a stalled client: each receive yields the same complete text message, while sends stay
 * pending until Abort or Dispose.
 */
using System.Net.WebSockets;

namespace CloudServer.Tests;

/// <summary>A device that sends the same call for ever, and reads nothing.</summary>
internal sealed class UnreadSocket(byte[] call) : WebSocket
{
    /// <summary>
    /// Holds the state and the pending sends together: completing it turns State to Aborted and
    /// lets each waiting send finish without an exception.
    /// </summary>
    private readonly TaskCompletionSource _end = new();
    private int _callCount;

    /// <summary>How many calls the server has read.</summary>
    public int CallCount => Volatile.Read(ref _callCount);

    public override WebSocketState State => _end.Task.IsCompleted ? WebSocketState.Aborted : WebSocketState.Open;

    public override WebSocketCloseStatus? CloseStatus => null;

    public override string? CloseStatusDescription => null;

    public override string? SubProtocol => null;

    /// <summary>
    /// TrySetResult tolerates repeated calls, so Dispose may follow Abort.
    /// </summary>
    public override void Abort() => _end.TrySetResult();

    public override void Dispose() => Abort();

    public override async Task<WebSocketReceiveResult> ReceiveAsync(
        ArraySegment<byte> buffer, CancellationToken cancellationToken)
    {
        // Without this, receives would complete synchronously, and a loop awaiting them could keep
        // its thread for ever.
        await Task.Yield();
        cancellationToken.ThrowIfCancellationRequested();
        // The buffer must hold the whole call, as CopyTo throws if it is shorter.
        call.CopyTo(buffer.AsSpan());
        Interlocked.Increment(ref _callCount);
        return new(call.Length, WebSocketMessageType.Text, endOfMessage: true);
    }

    /// <summary>
    /// The token is ignored, so cancelling doesn't release a send.
    /// </summary>
    public override Task SendAsync(
        ArraySegment<byte> buffer, WebSocketMessageType messageType, bool endOfMessage,
        CancellationToken cancellationToken) => _end.Task;

    public override Task CloseAsync(
        WebSocketCloseStatus closeStatus, string? statusDescription, CancellationToken cancellationToken) =>
        Task.CompletedTask;

    public override Task CloseOutputAsync(
        WebSocketCloseStatus closeStatus, string? statusDescription, CancellationToken cancellationToken) =>
        Task.CompletedTask;
}
