using System.Web;

namespace Orvo.UI;

/// <summary>Parses the queries of URLs, either into groups by name, or into pairs in their order.</summary>
internal static class UrlQuery
{
    public static ILookup<string?, string?> Group(IEnumerable<(string? Name, string? Value)> pairs) =>
        pairs.ToLookup(static pair => pair.Name, static pair => pair.Value);

    /// <summary>Groups the values by name. Names that differ only in case become one group, which is only found by the
    /// spelling that came first.</summary>
    public static ILookup<string?, string?> ParseGroups(string query)
    {
        var items = query.Length > 0 ? HttpUtility.HtmlDecode(query).Split('&') : [];
        var byName = items.Select(ParseItem)
            .ToLookup(static pair => pair.Name, static pair => pair.Value, StringComparer.InvariantCultureIgnoreCase);
        return Group(byName.SelectMany(static values => values, static (values, value) => (values.Key, value)));
    }

    public static IReadOnlyList<(string Name, string Value)> ParsePairs(string url)
    {
        var start = url.IndexOf('?');
        return start < 0 ? [] : [.. url[(start + 1)..].Split('&').Select(ParsePair)];
    }

    /// <summary>Returns the URL with these parameters instead of its own.</summary>
    public static string Replace(string url, IEnumerable<(string Name, string Value)>? pairs)
    {
        var path = url.Split('?')[0];
        var query = string.Join('&', (pairs ?? []).Select(static pair =>
            $"{HttpUtility.UrlEncode(pair.Name)}={HttpUtility.UrlEncode(pair.Value)}"));
        return query.Length > 0 ? $"{path}?{query}" : path;
    }

    private static (string? Name, string? Value) ParseItem(string item) =>
        item.Contains('=') ? ParsePair(item) : (null, HttpUtility.UrlDecode(item));

    private static (string Name, string Value) ParsePair(string item)
    {
        var end = item.IndexOf('=');
        return end < 0
            ? (HttpUtility.UrlDecode(item), "")
            : (HttpUtility.UrlDecode(item[..end]), HttpUtility.UrlDecode(item[(end + 1)..]));
    }
}
