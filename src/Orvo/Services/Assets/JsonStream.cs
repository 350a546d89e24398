using System.Text;

namespace Content.JsonStream;

/// <summary>Parses JSON from a stream, without keeping its text. More tolerant than <see
/// cref="JsonNode.Parse(string)"/>: commas between array items can be repeated or missing.</summary>
public static partial class JsonStream
{
    /// <summary>Reads the first value, and ignores what follows.</summary>
    /// <exception cref="InvalidDataException">The text is not JSON; the message tells where.</exception>
    public static JsonNode Read(TextReader reader) => new Context(reader).ReadNode();

    /// <summary>Reads the first value, then the stream to its end, so that a cache knows that its file is complete.
    /// Disposes the stream.</summary>
    public static JsonNode Read(Stream stream, Encoding encoding)
    {
        using StreamReader reader = new(stream, encoding);
        var node = Read(reader);
        stream.CopyTo(Stream.Null);
        return node;
    }

    public static JsonNode ReadUtf8(Stream stream) => Read(stream, Encoding.UTF8);

    public static Task<JsonNode> ReadAsync(Stream stream, Encoding encoding) => Task.Run(() => Read(stream, encoding));

    public static Task<JsonNode> ReadUtf8Async(Stream stream) => ReadAsync(stream, Encoding.UTF8);
}
