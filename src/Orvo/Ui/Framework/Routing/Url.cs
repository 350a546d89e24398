using System.Web;

namespace Orvo.UI;

/// <summary>The address of a place or an action inside the application: "play/playlist?id=7". Copies never affect one
/// another: a change puts a new query in the place of the old one.</summary>
public struct Url
{
    /// <summary>All that stands before the anchor and the query.</summary>
    public string Path { get; init; }

    /// <summary>What follows the last slash of the path.</summary>
    public string? File { get; init; }

    public string? Anchor { get; init; }

    /// <summary>None if the address has no question mark. The name of an item without "=" is null.</summary>
    public ILookup<string?, string?>? Query { get; private set; }

    public static Url Parse(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return new() { Path = "" };
        var parts = text.Split('?');
        var place = parts[0].Split('#');
        return new()
        {
            Path = place[0],
            File = place[0][(place[0].LastIndexOf('/') + 1)..],
            Anchor = place.Length > 1 ? place[1] : null,
            Query = parts.Length > 1 ? UrlQuery.ReadForm(parts[1]) : null,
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

    /// <summary>No value only removes.</summary>
    public void AddOrReplaceQueryParameter(string name, string? value)
    {
        if (QueryContains(name))
            RemoveQueryParameter(name);
        if (value is not null)
            AddQueryParameter(name, value);
    }

    public readonly Url DeepCopy() => Parse(ToString());

    /// <summary>The query is sorted, so that equal addresses have equal texts.</summary>
    public override readonly string ToString()
    {
        var place = string.IsNullOrEmpty(Anchor) ? Path : $"{Path}#{Anchor}";
        var pairs = GetQueryParameters()
            .OrderBy(static pair => pair.Name, StringComparer.InvariantCulture)
            .ThenBy(static pair => pair.Value, StringComparer.InvariantCulture)
            .Select(static pair => $"{HttpUtility.UrlEncode(pair.Name)}={HttpUtility.UrlEncode(pair.Value)}");
        var query = string.Join('&', pairs);
        return query.Length > 0 ? $"{place}?{query}" : place ?? "";
    }
}
