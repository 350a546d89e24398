using System.Buffers;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Orvo.Core;

public sealed partial class JsonNode
{
    /// <summary>Deeper documents are refused, in reading and in writing: a stack overflow would end the
    /// process.</summary>
    public const int MaxDepth = 256;

    /// <summary>Reads one document. Of members with the same name the last counts.</summary>
    /// <exception cref="FormatException">The text is not JSON; the message tells where.</exception>
    public static JsonNode Parse(string json) => Parse(Encoding.UTF8.GetBytes(json));

    public static JsonNode Parse(ReadOnlySpan<byte> utf8)
    {
        if (utf8.StartsWith(Encoding.UTF8.Preamble))
            utf8 = utf8[Encoding.UTF8.Preamble.Length..];
        try
        {
            Utf8JsonReader reader = new(utf8, new JsonReaderOptions { MaxDepth = MaxDepth });
            reader.Read();
            var node = Read(ref reader, new Words(utf8.Length));
            reader.Read();
            return node;
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            // The latter is for a text with half a character.
            throw new FormatException($"Not a JSON document: {error.Message}", error);
        }
    }

    public string ToJson(bool indented = false)
    {
        ArrayBufferWriter<byte> buffer = new();
        using (Utf8JsonWriter writer = new(buffer, new JsonWriterOptions
        {
            Indented = indented,
            MaxDepth = MaxDepth,
            Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        }))
        {
            Write(writer);
        }

        return Encoding.UTF8.GetString(buffer.WrittenSpan);
    }

    internal static JsonNode Read(ref Utf8JsonReader reader) => Read(ref reader, new Words(0));

    private static JsonNode Read(ref Utf8JsonReader reader, Words words)
    {
        switch (reader.TokenType)
        {
            case JsonTokenType.StartObject:
                var members = Object();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
                {
                    var key = words.Read(ref reader).AsText;
                    reader.Read();
                    members[key] = Read(ref reader, words);
                }

                return members;
            case JsonTokenType.StartArray:
                var items = Array();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                    items.Add(Read(ref reader, words));
                return items;
            case JsonTokenType.String:
                return words.Read(ref reader);
            case JsonTokenType.Number:
                return Number(Encoding.ASCII.GetString(reader.ValueSpan));
            case JsonTokenType.True or JsonTokenType.False:
                return reader.GetBoolean();
            default:
                return Null();
        }
    }

    internal void Write(Utf8JsonWriter writer)
    {
        switch (Kind)
        {
            case JsonKind.Object:
                writer.WriteStartObject();
                foreach (var (key, value) in Members)
                {
                    writer.WritePropertyName(key);
                    value.Write(writer);
                }

                writer.WriteEndObject();
                break;
            case JsonKind.Array:
                writer.WriteStartArray();
                foreach (var item in Items)
                    item.Write(writer);
                writer.WriteEndArray();
                break;
            case JsonKind.Text:
                writer.WriteStringValue(_text);
                break;
            case JsonKind.Number or JsonKind.Boolean:
                writer.WriteRawValue(_text, skipInputValidation: true);
                break;
            default:
                writer.WriteNullValue();
                break;
        }
    }

    /// <summary>A document repeats its names and many of its texts. Of those that it repeats soon, one node stands for
    /// all.</summary>
    private readonly struct Words(int length)
    {
        private const int Most = 512;

        private readonly JsonNode?[] _recent = new JsonNode?[Math.Clamp(length / 64, 1, Most)];

        public JsonNode Read(ref Utf8JsonReader reader)
        {
            var word = reader.ValueSpan;
            var hash = word.IsEmpty ? 0 : HashCode.Combine(word.Length, word[0], word[word.Length / 2], word[^1]);
            ref var recent = ref _recent[(uint)hash % _recent.Length];
            if (recent is null || !reader.ValueTextEquals(recent._text))
                recent = reader.GetString();
            return recent;
        }
    }
}
