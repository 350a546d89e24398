using Modules.Init;
using Orvo.Music.Strum;
using Orvo.Remoting.Storage;
using Tirro.Learn;

namespace Tirro.VideoLessons;

/// <summary>Finds the tutorial of each strumming pattern among the lessons.</summary>
internal static class StrumTutorials
{
    private const string Prefix = "strum-";

    /// <summary>Reads the tutorials when the patterns and the lessons have loaded.</summary>
    public static async Task<StrumTutorialProvider> Read()
    {
        var patterns = await ServiceManager.DependOn<IStrummingProvider>(typeof(StrumTutorials));
        // WhenAny also continues if the lessons can't be loaded.
        if (ActivityDataManager.Instance is { } path)
            await Task.WhenAny(path.DataLoaded);
        return Of(patterns);
    }

    public static StrumTutorialProvider Of(IStrummingProvider patterns) =>
        new([.. patterns.Ids.Select(id => InfoOf(id, patterns.StrummingForId(id)))]);

    /// <summary>Finds the lesson that teaches a pattern.</summary>
    public static JsonNode FindLesson(string strumId) => ActivityDataManager.Instance
        ?.GetNodeWithKey("practice/strum/" + strumId.Replace(Prefix, "")) ?? JsonNode.Missing;

    /// <summary>Adds the prefix to a pattern's id: lessons use "8-1", and songs "strum-8-1".</summary>
    public static string AddPrefix(string pattern) =>
        pattern.StartsWith(Prefix, StringComparison.Ordinal) ? pattern : Prefix + pattern;

    /// <summary>Describes a pattern. The metre follows from its duration: 3/4, 6/8 or 4/4.</summary>
    private static StrumInfo InfoOf(string id, IStrummingPattern pattern)
    {
        var (beats, beatType) = pattern.Duration switch
        {
            3 => (3, 4),
            6 => (6, 8),
            _ => (4, 4),
        };
        return new(id, pattern.Title, FindLesson(id)["vimeo_id"].AsText, beats, beatType);
    }
}
