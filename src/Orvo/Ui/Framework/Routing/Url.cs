using System.Web;

namespace Orvo.UI;

/// <summary>The URL of a page or an action in the app, such as "play/playlist?id=7". Changing a copy doesn't change the
/// original.</summary>
public struct Url
{
    /// <summary>The part before the query and the anchor.</summary>
    public string Path { get; init; }

    /// <summary>The part after the last slash of the path.</summary>
    public string? File { get; init; }

    public string? Anchor { get; init; }

    /// <summary>The values of the query by their names. The name of an item without "=" is null. The property itself is
    /// null if the URL has no question mark.</summary>
    public ILookup<string?, string?>? Query { get; private set; }

    public static Url Parse(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return new() { Path = "" };
        var parts = text.Split('?');
        var pathAndAnchor = parts[0].Split('#');
        return new()
        {
            Path = pathAndAnchor[0],
            File = pathAndAnchor[0][(pathAndAnchor[0].LastIndexOf('/') + 1)..],
            Anchor = pathAndAnchor.Length > 1 ? pathAndAnchor[1] : null,
            Query = parts.Length > 1 ? UrlQuery.ParseGroups(parts[1]) : null,
        };
    }

    public readonly IEnumerable<(string? Name, string? Value)> GetQueryParameters() =>
        Query?.SelectMany(static values => values, static (values, value) => (values.Key, value)) ?? [];

    public readonly bool QueryContains(string name) => Query?.Contains(name) ?? false;

    public readonly string? GetQueryFirstParameter(string name, string? defaultValue = null) =>
        QueryContains(name) ? Query![name].First() : defaultValue;

    public void AddQueryParameter(string name, string? value) =>
        Query = UrlQuery.Group(GetQueryParameters().Append((name, value)));

    public void RemoveQueryParameter(string name) =>
        Query = UrlQuery.Group(GetQueryParameters().Where(pair => pair.Name != name));

    /// <summary>Sets a query parameter, or removes it if the value is null.</summary>
    public void AddOrReplaceQueryParameter(string name, string? value)
    {
        if (QueryContains(name))
            RemoveQueryParameter(name);
        if (value is not null)
            AddQueryParameter(name, value);
    }

    public readonly Url DeepCopy() => Parse(ToString());

    /// <summary>Returns the URL with a sorted query, so that URLs with the same parameters are equal.</summary>
    public override readonly string ToString()
    {
        var path = string.IsNullOrEmpty(Anchor) ? Path : $"{Path}#{Anchor}";
        var pairs = GetQueryParameters()
            .OrderBy(static pair => pair.Name, StringComparer.InvariantCulture)
            .ThenBy(static pair => pair.Value, StringComparer.InvariantCulture)
            .Select(static pair => $"{HttpUtility.UrlEncode(pair.Name)}={HttpUtility.UrlEncode(pair.Value)}");
        var query = string.Join('&', pairs);
        return query.Length > 0 ? $"{path}?{query}" : path ?? "";
    }
}
