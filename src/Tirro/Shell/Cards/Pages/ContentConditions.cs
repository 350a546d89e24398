using Modules.Geo;

namespace Tirro.Shell;

/// <summary>Removes items that are meant for another country, or another version of the application.</summary>
internal static class ContentConditions
{
    /// <summary>Returns a copy of the page without the removed items, or the same page if all may stay.</summary>
    public static JsonNode ApplyContentFilters(JsonNode page)
    {
        if (page["content"] is not { Kind: JsonKind.Array } content)
            return page;
        JsonNode[] visibleItems = [.. content.Items.Where(IsShownHere).Select(ApplyContentFilters)];
        return visibleItems.Length == content.Count && visibleItems.SequenceEqual(
            content.Items, ReferenceEqualityComparer.Instance)
            ? page
            : page.With("content", JsonNode.Array(visibleItems));
    }

    private static bool IsShownHere(JsonNode item)
    {
        if (item.Has("locale") && item["locale"].AsText != Geo.LastResolvedCountry)
            return false;
        if (!item.Has("version") && !item.Has("version_until"))
            return true;
        if (Version.TryParse(Stage.Running.Host.Program.Version, out var current)
            && TryReadVersion("version", out var first) && TryReadVersion("version_until", out var end))
        {
            return (first is null || current >= first) && (end is null || current < end);
        }

        Log.Error("Version string was not in a correct format. Content will not render.");
        return false;

        // Gives null if the item has no such key. Returns false if its text isn't a version.
        bool TryReadVersion(string key, out Version? version)
        {
            version = null;
            return !item.Has(key) || Version.TryParse(item[key].AsText, out version);
        }
    }
}
