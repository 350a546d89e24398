namespace Orvo.Core;

/// <summary>Creates JSON arrays and objects from sequences, and changed copies of objects.</summary>
public static class JsonNodeExtensions
{
    public static JsonNode ToJsonArray(this IEnumerable<JsonNode> nodes) => JsonNode.Array(nodes);

    public static JsonNode ToJsonArray(this IEnumerable<int> values) => Array(values, static v => v);

    public static JsonNode ToJsonArray(this IEnumerable<long> values) => Array(values, static v => v);

    public static JsonNode ToJsonArray(this IEnumerable<float> values) => Array(values, static v => v);

    public static JsonNode ToJsonArray(this IEnumerable<double> values) => Array(values, static v => v);

    public static JsonNode ToJsonArray(this IEnumerable<string> values) => Array(values, static v => v);

    public static JsonNode ToJsonObject(this IEnumerable<KeyValuePair<string, JsonNode>> members) =>
        Object(members, static v => v);

    public static JsonNode ToJsonObject(this IEnumerable<KeyValuePair<string, int>> members) =>
        Object(members, static v => v);

    public static JsonNode ToJsonObject(this IEnumerable<KeyValuePair<string, long>> members) =>
        Object(members, static v => v);

    public static JsonNode ToJsonObject(this IEnumerable<KeyValuePair<string, float>> members) =>
        Object(members, static v => v);

    public static JsonNode ToJsonObject(this IEnumerable<KeyValuePair<string, double>> members) =>
        Object(members, static v => v);

    public static JsonNode ToJsonObject(this IEnumerable<KeyValuePair<string, string>> members) =>
        Object(members, static v => v);

    /// <summary>Returns a copy of the object with this member, which is added at the end if it is new. The other
    /// members are shared.</summary>
    public static JsonNode With(this JsonNode json, string name, JsonNode value)
    {
        var changed = JsonNode.Object(json.Members.Select(static m => (m.Key, m.Value)));
        changed[name] = value;
        return changed;
    }

    private static JsonNode Array<T>(IEnumerable<T> values, Func<T, JsonNode> toNode) =>
        JsonNode.Array(values.Select(toNode));

    private static JsonNode Object<T>(IEnumerable<KeyValuePair<string, T>> members, Func<T, JsonNode> toNode)
    {
        var json = JsonNode.Object();
        foreach (var (name, value) in members)
            json[name] = toNode(value);
        return json;
    }
}
