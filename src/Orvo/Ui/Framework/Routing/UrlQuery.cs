using System.Web;

namespace Orvo.UI;

/// <summary>Parses queries in two ways: as a form, grouped by name, or plainly, in their order.</summary>
internal static class UrlQuery
{
    public static ILookup<string?, string?> Group(IEnumerable<(string? Name, string? Value)> pairs) =>
        pairs.ToLookup(static pair => pair.Name, static pair => pair.Value);

    /// <summary>Groups the values by name. Names that differ only in case are one group, under the first spelling,
    /// which later look-ups need exactly.</summary>
    public static ILookup<string?, string?> ReadForm(string query)
    {
        var items = query.Length > 0 ? HttpUtility.HtmlDecode(query).Split('&') : [];
        var byName = items.Select(ReadItem)
            .ToLookup(static pair => pair.Name, static pair => pair.Value, StringComparer.InvariantCultureIgnoreCase);
        return Group(byName.SelectMany(static values => values, static (values, value) => (values.Key, value)));
    }

    public static IReadOnlyList<(string Name, string Value)> ReadPlain(string url)
    {
        var start = url.IndexOf('?');
        return start < 0 ? [] : [.. url[(start + 1)..].Split('&').Select(ReadPair)];
    }

    public static string Replace(string url, IEnumerable<(string Name, string Value)>? pairs)
    {
        var path = url.Split('?')[0];
        var query = string.Join('&', (pairs ?? []).Select(static pair =>
            $"{HttpUtility.UrlEncode(pair.Name)}={HttpUtility.UrlEncode(pair.Value)}"));
        return query.Length > 0 ? $"{path}?{query}" : path;
    }

    private static (string? Name, string? Value) ReadItem(string item) =>
        item.Contains('=') ? ReadPair(item) : (null, HttpUtility.UrlDecode(item));

    private static (string Name, string Value) ReadPair(string item)
    {
        var end = item.IndexOf('=');
        return end < 0
            ? (HttpUtility.UrlDecode(item), "")
            : (HttpUtility.UrlDecode(item[..end]), HttpUtility.UrlDecode(item[(end + 1)..]));
    }
}
