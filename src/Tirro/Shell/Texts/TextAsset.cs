namespace Tirro.Shell;

/// Texts that can be changed in the content folder without touching the screens that show them.
internal static class TextAsset
{
    /// What the file leaves out keeps its default.
    public static T Load<T>(string file) where T : class, new() =>
        Stage.Running.Resources.FindText($"texts/{file}.json") is { } text
            ? JsonRecord.FromJson<T>(JsonNode.Parse(text)) ?? new()
            : new();
}
