namespace Tirro.Shell;

/// <summary>Texts that can be changed in the content folder without touching the screens that show them.</summary>
internal static class TextAsset
{
    /// <summary>What the file leaves out keeps its default.</summary>
    public static T Load<T>(string file) where T : class, new() =>
        Stage.Running.Resources.FindText($"texts/{file}.json") is { } text
            ? JsonRecord.FromJson<T>(JsonNode.Parse(text)) ?? new()
            : new();
}
