using System.Net.WebSockets;
using System.Text;

namespace Backend;

/// <summary>What goes over a connection, as JSON: a call, its answer, or something that the cloud tells by
/// itself.</summary>
internal static class Frame
{
    /// <summary>Bytes. Others wait while a call is answered, so whoever has more to say sends it in pieces: see
    /// <see cref="NodePieces"/>.</summary>
    public const int MaxCallLength = 256 << 10;

    /// <summary>Where devices connect, below the server's address, and where they ask what other hosts would
    /// answer.</summary>
    public const string ConnectPath = "connect";
    public const string WebPath = "web";

    /// <summary>Carries the key of those who run the cloud.</summary>
    public const string OperatorHeader = "Operator-Key";

    /// <summary>Shorter messages hold passwords, which nobody shall guess by how well they were packed.</summary>
    private const int LeastPacked = 4096;

    /// <summary>Years of progress are a tenth when they are packed. Each message is packed by itself, so that no
    /// connection takes memory between two of them.</summary>
    public static WebSocketDeflateOptions Packing =>
        new() { ClientContextTakeover = false, ServerContextTakeover = false };

    /// <summary>For a message in one piece. An older device or server gets it as it is.</summary>
    /// <param name="isNews">Thousands may be told the same, and packing takes longer than all the rest.</param>
    public static WebSocketMessageFlags FlagsOf(byte[] message, bool isNews = false) =>
        WebSocketMessageFlags.EndOfMessage | (isNews || message.Length < LeastPacked
            ? WebSocketMessageFlags.DisableCompression : WebSocketMessageFlags.None);

    public static byte[] OfCall(Call call) => Encode(
        ("id", call.Id), ("call", call.Name), ("number", call.Number), ("first", call.FirstOpen),
        ("data", Tree.ToJson(call.Data)));

    public static byte[] OfAnswer(long id, object? value) => Encode(("id", id), ("value", Tree.ToJson(value)));

    public static byte[] OfFailure(long id, CloudException error) =>
        Encode(("id", id), ("error", (int)error.Code), ("message", error.Message));

    public static byte[] OfNews(string what, object? data) => new CallData(data)["writes"] is SharedList writes
        ? [.. BeforeNews(what, new CallData(data).Number("id")), .. writes.Json, .. "}}"u8]
        : Encode(("news", what), ("data", Tree.ToJson(data)));

    private static byte[] BeforeNews(string what, long id) =>
        Encoding.UTF8.GetBytes($$"""{"news":"{{what}}","data":{"id":{{id}},"writes":""");

    private static byte[] Encode(params ReadOnlySpan<(string, JsonNode)> members)
    {
        var json = JsonNode.Object();
        foreach (var (name, value) in members)
            json[name] = value;
        return Encoding.UTF8.GetBytes(json.ToJson());
    }
}
