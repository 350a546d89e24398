using System.Text;

namespace Content.JsonStream;

/// <summary>Reads documents as they arrive, without holding their text. Kinder than the strict parser: commas between
/// the items of an array may repeat or be missing.</summary>
public static partial class JsonStream
{
    /// <summary>The first value; what follows it is not looked at.</summary>
    /// <exception cref="InvalidDataException">The text is not JSON; the message tells where.</exception>
    public static JsonNode Read(TextReader reader) => new Context(reader).ReadNode();

    /// <summary>Disposes the stream. It is read to its end all the same: whoever keeps a copy learns so that it is
    /// whole.</summary>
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
