namespace Learning.Tests;

/// <summary>The module that every beginner starts with, as it is authored now.</summary>
internal static class FirstModule
{
    public const string Name = "module_1_1";

    public static JsonNode Page => JsonNode.Parse(
        File.ReadAllText(Path.Combine(Folders.Packaged, "pages", "learn", Name + ".json")));

    /// <summary>The numbers of its lessons.</summary>
    public static IEnumerable<int> Lessons =>
        Enumerable.Range(1, Page["content"].Items.Count(static item => item["type"].AsText == "learn_new"));
}
