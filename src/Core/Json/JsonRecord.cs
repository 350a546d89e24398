using System.Text.Json;
using System.Text.Json.Serialization;

namespace Orvo.Core;

/// <summary>Converts plain records to JSON and back, by their public members in the order of declaration. Reading
/// ignores case and unknown members, keeps the defaults of missing ones, and converts as leniently as
/// <see cref="JsonNode"/>.</summary>
public static class JsonRecord
{
    private static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        IgnoreReadOnlyFields = true,
        IgnoreReadOnlyProperties = true,
        PropertyNameCaseInsensitive = true,
        MaxDepth = JsonNode.MaxDepth,
        Converters =
        {
            new LenientConverter<JsonNode>(node => node, value => value),
            new LenientConverter<string>(node => node.IsNull ? null : node.AsText, value => value),
            new LenientConverter<bool>(node => node.AsBool, value => value),
            new LenientConverter<int>(node => node.AsInt, value => value),
            new LenientConverter<long>(node => node.AsLong, value => value),
            new LenientConverter<float>(node => node.AsFloat, value => value),
            new LenientConverter<double>(node => node.AsDouble, value => value),
            new JsonStringEnumConverter(),
        },
    };

    public static JsonNode ToJson(object? record) =>
        JsonNode.Parse(JsonSerializer.SerializeToUtf8Bytes(record, Options));

    /// <exception cref="FormatException">The node can't be read as such a record.</exception>
    public static T? FromJson<T>(JsonNode json) => (T?)FromJson(json, typeof(T));

    public static object? FromJson(JsonNode json, Type type)
    {
        try
        {
            return JsonSerializer.Deserialize(json.ToJson(), type, Options);
        }
        catch (JsonException error)
        {
            throw new FormatException($"Not a {type.Name}: {error.Message}", error);
        }
    }

    /// <summary>Reads and writes a type by way of a <see cref="JsonNode"/>, which converts other types instead of
    /// rejecting them.</summary>
    private sealed class LenientConverter<T>(Func<JsonNode, T?> read, Func<T, JsonNode> write) : JsonConverter<T>
    {
        public override bool HandleNull => true;

        public override T? Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
            read(JsonText.Read(ref reader));

        public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) =>
            JsonText.Write(write(value), writer);
    }
}
