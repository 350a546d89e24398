namespace Tirro.Shell;

/// <summary>Loads texts from the content folder, where they can be changed without the screens that show
/// them.</summary>
internal static class TextAsset
{
    /// <summary>Loads a file of texts. Missing ones keep their defaults.</summary>
    public static T Load<T>(string file) where T : class, new() =>
        Stage.Running.Resources.FindText($"texts/{file}.json") is { } text
            ? JsonRecord.FromJson<T>(JsonNode.Parse(text)) ?? new()
            : new();
}
