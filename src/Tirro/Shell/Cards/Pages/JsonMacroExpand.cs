namespace Tirro.Shell;

/// <summary>The item that names a macro, with what the page may say about the macro's cards.</summary>
/// <param name="Title">The heading above the cards.</param>
/// <param name="Limit">The maximum number of songs.</param>
/// <param name="Topic">The title of the card that takes the place of an empty list.</param>
/// <param name="IconVisible">Whether a gap in the body is filled by a heart.</param>
[GenerateJson]
internal sealed partial record MacroItem(
    string Macro = "", string? Title = null, int? Limit = null, string? Topic = null, string? Body = null,
    [JsonName("iconVisible")] bool? IconVisible = null, string? Button = null, string? Link = null) : CardItem;

/// <summary>Replaces the macros in a page's content, such as "recently_played", by items for this learner.</summary>
public static class JsonMacroExpand
{
    /// <summary>Returns the items that replace a macro. They may contain other macros, but never this one
    /// again.</summary>
    public delegate IEnumerable<JsonNode> Macro(JsonNode item);

    /// <summary>Returns a copy of the page with the macros replaced, or the same page if it has none or one
    /// fails.</summary>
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

    /// <summary>Returns the items with their macros replaced.</summary>
    public static JsonNode Expand(IEnumerable<JsonNode> content, IReadOnlyDictionary<string, Macro> macros) =>
        content.SelectMany(item => macros.TryGetValue(item["macro"].AsText, out var macro)
            ? Expand(macro(item), macros).Items
            : [item]).ToJsonArray();
}
