using System.Buffers;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Orvo.Core;

/// <summary>Reads and writes JSON documents.</summary>
internal static class JsonText
{
    public static JsonNode Parse(ReadOnlySpan<byte> utf8)
    {
        if (utf8.StartsWith(Encoding.UTF8.Preamble))
            utf8 = utf8[Encoding.UTF8.Preamble.Length..];
        try
        {
            Utf8JsonReader reader = new(utf8, new JsonReaderOptions { MaxDepth = JsonNode.MaxDepth });
            reader.Read();
            var node = Read(ref reader, new TextCache(utf8.Length));
            reader.Read();
            return node;
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            // Half a surrogate pair causes an InvalidOperationException.
            throw new FormatException($"Not a JSON document: {error.Message}", error);
        }
    }

    public static string Write(JsonNode node, bool indented)
    {
        ArrayBufferWriter<byte> buffer = new();
        using (Utf8JsonWriter writer = new(buffer, new JsonWriterOptions
        {
            Indented = indented,
            MaxDepth = JsonNode.MaxDepth,
            Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        }))
        {
            Write(node, writer);
        }

        return Encoding.UTF8.GetString(buffer.WrittenSpan);
    }

    public static JsonNode Read(ref Utf8JsonReader reader) => Read(ref reader, new TextCache(0));

    private static JsonNode Read(ref Utf8JsonReader reader, TextCache textCache)
    {
        switch (reader.TokenType)
        {
            case JsonTokenType.StartObject:
                var members = JsonNode.Object();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
                {
                    var key = textCache.Read(ref reader).AsText;
                    reader.Read();
                    members[key] = Read(ref reader, textCache);
                }

                return members;
            case JsonTokenType.StartArray:
                var items = JsonNode.Array();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                    items.Add(Read(ref reader, textCache));
                return items;
            case JsonTokenType.String:
                return textCache.Read(ref reader);
            case JsonTokenType.Number:
                return JsonNode.Number(Encoding.ASCII.GetString(reader.ValueSpan));
            case JsonTokenType.True or JsonTokenType.False:
                return reader.GetBoolean();
            default:
                return JsonNode.Null();
        }
    }

    public static void Write(JsonNode node, Utf8JsonWriter writer)
    {
        switch (node.Kind)
        {
            case JsonKind.Object:
                writer.WriteStartObject();
                foreach (var (key, value) in node.Members)
                {
                    writer.WritePropertyName(key);
                    Write(value, writer);
                }

                writer.WriteEndObject();
                break;
            case JsonKind.Array:
                writer.WriteStartArray();
                foreach (var item in node.Items)
                    Write(item, writer);
                writer.WriteEndArray();
                break;
            case JsonKind.Text:
                writer.WriteStringValue(node.AsText);
                break;
            case JsonKind.Number or JsonKind.Boolean:
                writer.WriteRawValue(node.AsText, skipInputValidation: true);
                break;
            default:
                writer.WriteNullValue();
                break;
        }
    }

    /// <summary>Reuses nodes for texts that are repeated soon, as names and many values are in a document.</summary>
    private readonly struct TextCache(int length)
    {
        private const int MaxLength = 512;

        // One entry for each 64 bytes of the document.
        private readonly JsonNode?[] _recent = new JsonNode?[Math.Clamp(length / 64, 1, MaxLength)];

        public JsonNode Read(ref Utf8JsonReader reader)
        {
            var utf8 = reader.ValueSpan;
            // Quick rather than exact, since the texts are compared below.
            var hash = utf8.IsEmpty ? 0 : HashCode.Combine(utf8.Length, utf8[0], utf8[utf8.Length / 2], utf8[^1]);
            ref var recent = ref _recent[(uint)hash % _recent.Length];
            if (recent is null || !reader.ValueTextEquals(recent.AsText))
                recent = reader.GetString();
            return recent;
        }
    }
}
