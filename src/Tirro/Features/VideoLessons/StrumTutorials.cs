using Modules.Init;
using Orvo.Music.Strum;
using Orvo.Remoting.Storage;
using Tirro.Learning;

namespace Tirro.Practice;

/// <summary>Which video teaches each pattern. The lessons of the path tell.</summary>
internal static class StrumTutorials
{
    private const string Prefix = "strum-";

    /// <summary>As soon as the patterns and the path are there.</summary>
    public static async Task<StrumTutorialProvider> Read()
    {
        var patterns = await ServiceManager.DependOn<IStrummingProvider>(typeof(StrumTutorials));
        if (ActivityDataManager.Instance is { } path)
            await Task.WhenAny(path.DataLoaded);
        return Of(patterns);
    }

    public static StrumTutorialProvider Of(IStrummingProvider patterns) =>
        new([.. patterns.Ids.Select(id => InfoOf(id, patterns.StrummingForId(id)))]);

    /// <summary>What the path knows about the pattern.</summary>
    public static JsonNode NodeOf(string strumId) => ActivityDataManager.Instance
        ?.GetNodeWithKey("practice/strum/" + strumId.Replace(Prefix, "")) ?? JsonNode.Missing;

    /// <summary>Lessons say "8-1", and songs "strum-8-1".</summary>
    public static string IdOf(string pattern) =>
        pattern.StartsWith(Prefix, StringComparison.Ordinal) ? pattern : Prefix + pattern;

    /// <summary>Patterns of three and of six beats have their own metre.</summary>
    private static StrumInfo InfoOf(string id, IStrummingPattern pattern)
    {
        var (beats, beatType) = pattern.Duration switch
        {
            3 => (3, 4),
            6 => (6, 8),
            _ => (4, 4),
        };
        return new(id, pattern.Title, NodeOf(id)["vimeo_id"].AsText, beats, beatType);
    }
}
