using System.Text.RegularExpressions;

namespace Tirro.Shopify;

/// <summary>Fills the parameters of a page's URL into a query. They are escaped, so that they can't change the
/// query.</summary>
internal static partial class StoreQuery
{
    /// <summary>The parameter with the store's URL. The application sets it itself, so it is inserted without a
    /// check.</summary>
    private const string BaseParameter = "shop_base";

    /// <summary>Replaces each placeholder in a query by the parameter of that name in the page's URL.</summary>
    public static string Fill(string query, Url page) => Placeholder().Replace(query, found =>
    {
        var name = found.Groups["name"].Value;
        var kind = found.Groups["kind"].Value;
        var value = page.GetQueryFirstParameter(name) ?? "";
        return kind switch
        {
            "string" => EscapeGraphQlString(value),
            "url" => Uri.EscapeDataString(value),
            _ when name == BaseParameter || HarmlessValue().IsMatch(value) => value,
            _ => throw new InvalidDataException($"The page's {name} can't be a part of a query."),
        };
    });

    /// <summary>Escapes a text for use between quotes.</summary>
    public static string EscapeGraphQlString(string value) => ((JsonNode)value).ToJson()[1..^1];

    /// <summary>Matches the place of a parameter, such as "${search:string}".</summary>
    [GeneratedRegex(@"\$\{(?<name>[a-zA-Z0-9_]+)(:(?<kind>[a-z]+))?\}")]
    private static partial Regex Placeholder();

    /// <summary>Matches values that can't change a query, even without quotes.</summary>
    [GeneratedRegex(@"^[a-zA-Z0-9_.-]*\z")]
    private static partial Regex HarmlessValue();
}
