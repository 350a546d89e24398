using System.Collections.Concurrent;

namespace Orvo.UI;

/// <summary>The design tokens, which are the colours, gradients, text styles, icons and shadows of the app by their
/// names.</summary>
public static class Theme
{
    private static readonly Lazy<JsonNode> Tokens = new(() => Read("tokens.json"));
    private static readonly Lazy<JsonNode> Icons = new(() => Read("icons.json")["icons"]);
    private static readonly ConcurrentDictionary<string, IconShape> IconCache = [];
    private static readonly ConcurrentDictionary<string, Gradient> GradientCache = [];
    private static readonly ConcurrentDictionary<string, Elevation> ElevationCache = [];

    /// <summary>Returns the colour of a token. Also accepts "transparent", and "#" with six or eight hexadecimal
    /// digits. A token can refer to another token, but that one has to be a colour itself.</summary>
    public static Colour Colour(string key) => Colour(key, 1);

    /// <summary>Returns the colour of a chord, which depends only on the letter of its root.</summary>
    public static Colour ChordColour(string chord) => Colour($"{char.ToLowerInvariant(chord[0])}-chord");

    /// <summary>Returns a gradient. All callers get the same object, since it caches the colours that it has
    /// computed.</summary>
    public static Gradient Gradient(string key) => GradientCache.GetOrAdd(key, static key =>
    {
        var gradient = FindToken("gradients", key);
        return new(gradient["angle"].AsFloat,
        [
            .. gradient["stops"].Items.Select(static stop =>
                new Gradient.Stop(stop["at"].AsFloat, Engine.Colour.Parse(stop["color"].AsText))),
        ]);
    });

    public static Elevation Elevation(string key) => ElevationCache.GetOrAdd(key, static key => new(
    [
        .. FindToken("elevations", key).Items.Select(l => new Elevation.Layer(
            l["x"].AsFloat, l["y"].AsFloat, l["blur"].AsFloat, l["spread"].AsFloat,
            Engine.Colour.Parse(l["color"].AsText))),
    ]));

    /// <summary>The names of all text styles.</summary>
    public static IEnumerable<string> TextStyles => Tokens.Value["textStyles"].Members.Select(m => m.Key);

    public static TextStyle Text(string key)
    {
        var style = FindToken("textStyles", key);
        return new(
            style["size"].AsFloat, ToFontWeight(style["weight"].AsInt), style["lineHeight"].AsFloat,
            style["letterSpacing"].AsFloat, style["tabular"].AsBool, Capitals: style["upperCase"].AsBool);
    }

    public static Colour TextColour(string key) => Colour(FindToken("textStyles", key)["color"].AsText);

    public static IconShape Icon(string name) => IconCache.GetOrAdd(name, static key =>
    {
        var icon = Icons.Value[key];
        Contract.Precondition(icon.Exists, $"There is no icon \"{key}\".");
        return new IconShape(icon["path"].AsText, icon["soft"].Exists ? icon["soft"].AsText : null);
    });

    private static Colour Colour(string key, int depth)
    {
        if (key == "transparent")
            return Engine.Colour.Clear;
        if (depth > 3)
            throw new InvalidOperationException("Reference loop detected.");
        if (key is ['#', ..] and { Length: 7 or 9 } && Engine.Colour.TryParse(key, out var colour))
            return colour;
        return Colour(FindToken("colors", key).AsText, depth + 1);
    }

    private static FontWeight ToFontWeight(int weight) => weight switch
    {
        >= 700 => FontWeight.Bold,
        >= 600 => FontWeight.SemiBold,
        >= 500 => FontWeight.Medium,
        >= 400 => FontWeight.Regular,
        >= 300 => FontWeight.Light,
        _ => FontWeight.Thin,
    };

    private static JsonNode FindToken(string table, string key)
    {
        var found = Tokens.Value[table][key];
        return found.Exists
            ? found
            : throw new KeyNotFoundException($"The theme has no \"{key}\" among its {table}.");
    }

    private static JsonNode Read(string file) =>
        JsonNode.Parse(File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "content", "style", file)));
}
