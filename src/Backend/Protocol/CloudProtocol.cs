using System.Net.WebSockets;
using System.Text;

namespace Backend;

/// <summary>The protocol between devices and a server: JSON messages over a WebSocket, for calls, answers and
/// notifications.</summary>
internal static class CloudProtocol
{
    /// <summary>The longest allowed call in bytes. Devices split longer ones with <see cref="NodeChunks"/>.</summary>
    public const int MaxCallLength = 64 << 10;

    /// <summary>The path below the server's address to which devices connect.</summary>
    public const string ConnectPath = "connect";
    public const string WebPath = "web";

    /// <summary>The header with the operator's key.</summary>
    public const string OperatorHeader = "Operator-Key";

    /// <summary>The header with the token of the calling device.</summary>
    public const string DeviceHeader = "Device";

    /// <summary>From this length on, messages are compressed. Shorter ones may contain passwords, and the compressed
    /// length would reveal something about them.</summary>
    private const int MinCompressedLength = 4096;

    /// <summary>The compression of a connection. Each message is compressed separately, so that no memory is needed
    /// between two of them.</summary>
    public static WebSocketDeflateOptions Compression =>
        new() { ClientContextTakeover = false, ServerContextTakeover = false };

    /// <summary>Returns the flags for sending a whole message.</summary>
    /// <param name="isEvent">Whether it is a notification. These aren't compressed, since thousands of devices may get
    /// one at once.</param>
    public static WebSocketMessageFlags GetSendFlags(byte[] message, bool isEvent = false) =>
        WebSocketMessageFlags.EndOfMessage | (isEvent || message.Length < MinCompressedLength
            ? WebSocketMessageFlags.DisableCompression : WebSocketMessageFlags.None);

    public static byte[] EncodeCall(Call call) => TreeWriter.ToUtf8(
        ("id", call.Id), ("call", call.Name), ("number", call.Number), ("first", call.LowestUnanswered),
        ("data", call.Data));

    public static byte[] EncodeAnswer(long id, object? value) => TreeWriter.ToUtf8(("id", id), ("value", value));

    public static byte[] EncodeError(long id, CloudException error) =>
        TreeWriter.ToUtf8(("id", id), ("error", (long)error.Code), ("message", error.Message));

    public static byte[] EncodeEvent(string eventName, object? data) =>
        new CallData(data)["writes"] is SharedList writes
        ? [.. EventPrefix(eventName, new CallData(data).GetNumber("id")), .. writes.Json, .. "}}"u8]
        : TreeWriter.ToUtf8(("news", eventName), ("data", data));

    private static byte[] EventPrefix(string eventName, long id) =>
        Encoding.UTF8.GetBytes($$"""{"news":"{{eventName}}","data":{"id":{{id}},"writes":""");
}
