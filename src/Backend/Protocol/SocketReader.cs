using System.Net.WebSockets;

namespace Backend;

/// <summary>Reads whole messages from a WebSocket.</summary>
/// <param name="onMessage">Awaited with the length of each message before it is parsed, so that the caller can reserve
/// memory. Parsing takes many times the length.</param>
/// <param name="onPart">Called with the length of each part, but not of the last one.</param>
internal sealed class SocketReader(
    WebSocket socket, int maxLength, Func<int, Task>? onMessage = null, Action<int>? onPart = null)
{
    private const int MinLength = 4096;

    private byte[] _buffer = new byte[MinLength];

    /// <summary>Returns the next message; null if the connection was closed, or the message is too long.</summary>
    public async Task<JsonNode?> ReadAsync(CancellationToken cancellation)
    {
        var length = 0;
        try
        {
            while (true)
            {
                // At once to the longest call, since each step leaves an array to the garbage collector.
                if (length == _buffer.Length)
                    Array.Resize(ref _buffer, Math.Max(2 * length, CloudProtocol.MaxCallLength));
                var part = await socket.ReceiveAsync(_buffer.AsMemory(length), cancellation);
                length += part.Count;
                if (part.MessageType == WebSocketMessageType.Close || length > maxLength)
                    return null;
                if (!part.EndOfMessage)
                {
                    onPart?.Invoke(part.Count);
                    continue;
                }

                if (onMessage is not null)
                    await onMessage(length);
                return JsonNode.Parse(_buffer.AsSpan(0, length));
            }
        }
        finally
        {
            // Don't keep a large buffer after a large message.
            if (_buffer.Length > MinLength)
                _buffer = new byte[MinLength];
        }
    }
}
