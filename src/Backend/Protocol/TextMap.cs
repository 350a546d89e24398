namespace Backend;

/// <summary>Converts a map of texts to and from JSON. Unlike names of nodes, its keys can be any text.</summary>
internal static class TextMap
{
    public static string ToJson(IEnumerable<KeyValuePair<string, string>> texts) =>
        JsonNode.Object(texts.Select(static t => (t.Key, (JsonNode)t.Value))).ToJson();

    public static Dictionary<string, string> Parse(string json) =>
        JsonNode.Parse(json).Members.ToDictionary(static m => m.Key, static m => m.Value.AsText);
}
