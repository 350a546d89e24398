using System.Buffers;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Backend;

/// <summary>Serialises values of nodes as compact JSON, in the same form as <see cref="JsonNode.ToJson"/>, but without
/// creating a <see cref="JsonNode"/> for each value.</summary>
internal sealed class TreeWriter
{
    /// <summary>A longer buffer isn't kept for the next value.</summary>
    private const int MaxBufferLength = 256 << 10;

    /// <summary>A writer for this thread's next value; null while it is in use. Creating one takes longer than writing
    /// most values.</summary>
    [ThreadStatic]
    private static TreeWriter? _unused;

    private readonly ArrayBufferWriter<byte> _buffer = new(1024);
    private readonly Utf8JsonWriter _json;

    private TreeWriter() => _json = new(_buffer, new JsonWriterOptions
    {
        MaxDepth = JsonNode.MaxDepth, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, SkipValidation = true,
    });

    public static string ToText(object? value)
    {
        var writer = Begin();
        writer.Write(value);
        return Encoding.UTF8.GetString(writer.End());
    }

    /// <summary>Serialises an object with these members as a text.</summary>
    public static string ToText(IEnumerable<(string Name, object? Value)> members) =>
        Encoding.UTF8.GetString(WriteObject(members));

    /// <summary>Serialises an object with these members as UTF-8.</summary>
    public static byte[] ToUtf8(params IEnumerable<(string Name, object? Value)> members) => [.. WriteObject(members)];

    /// <returns>The JSON, which is valid until the thread's next call.</returns>
    private static ReadOnlySpan<byte> WriteObject(IEnumerable<(string Name, object? Value)> members)
    {
        var writer = Begin();
        writer._json.WriteStartObject();
        foreach (var (name, value) in members)
        {
            writer._json.WritePropertyName(name);
            writer.Write(value);
        }

        writer._json.WriteEndObject();
        return writer.End();
    }

    private static TreeWriter Begin()
    {
        var writer = _unused ?? new();
        _unused = null;
        writer._buffer.ResetWrittenCount();
        writer._json.Reset();
        return writer;
    }

    private ReadOnlySpan<byte> End()
    {
        _json.Flush();
        if (_buffer.Capacity <= MaxBufferLength)
            _unused = this;
        return _buffer.WrittenSpan;
    }

    private void Write(object? value)
    {
        switch (value)
        {
            case string text:
                _json.WriteStringValue(text);
                break;
            case bool flag:
                _json.WriteBooleanValue(flag);
                break;
            case long number:
                _json.WriteNumberValue(number);
                break;
            case double number:
                // Whole ones keep a fraction, so that they are read as a double again.
                _json.WriteRawValue(((JsonNode)number).AsText, skipInputValidation: true);
                break;
            case SortedDictionary<string, object> map:
                _json.WriteStartObject();
                foreach (var (name, child) in map)
                {
                    _json.WritePropertyName(name);
                    Write(child);
                }

                _json.WriteEndObject();
                break;
            case IReadOnlyList<object?> list:
                _json.WriteStartArray();
                foreach (var item in list)
                    Write(item);
                _json.WriteEndArray();
                break;
            default:
                _json.WriteNullValue();
                break;
        }
    }
}
