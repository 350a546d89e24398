namespace Tirro.Browser;

/// <summary>Puts the learner's own items in the places that a document keeps for them.</summary>
public static class JsonMacroExpand
{
    /// <summary>Makes the items that take a macro's place, as its keys say. They may name further macros, but never
    /// itself.</summary>
    public delegate IEnumerable<JsonNode> Macro(JsonNode item);

    /// <summary>The document itself is not changed, and comes back as it is where it has none or one fails.</summary>
    public static JsonNode PerformContentMacroExpansion(JsonNode content, IReadOnlyDictionary<string, Macro> macros)
    {
        if (macros.Count == 0 || !content["content"].Items.Any(static item => item.Has("macro")))
            return content;
        try
        {
            return content.With("content", Expand(content["content"].Items, macros));
        }
        catch (Exception error)
        {
            Log.Error($"Cannot expand content macros due to {error}");
            return content;
        }
    }

    public static JsonNode Expand(IEnumerable<JsonNode> content, IReadOnlyDictionary<string, Macro> macros) =>
        content.SelectMany(item => macros.TryGetValue(item["macro"].AsText, out var macro)
            ? Expand(macro(item), macros).Items
            : [item]).ToJsonArray();
}
