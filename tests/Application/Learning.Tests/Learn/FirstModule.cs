/*
 * Reads the packaged page of the first module and numbers its lessons from 1 by counting the items
 * of type learn_new.
 */
namespace Learning.Tests;

/// <summary>The packaged module with which every beginner starts.</summary>
internal static class FirstModule
{
    public const string Name = "module_1_1";

    /// <summary>
    /// Parsed anew on each access, so callers don't share a node.
    /// </summary>
    public static JsonNode Page => JsonNode.Parse(
        File.ReadAllText(Path.Combine(Folders.Packaged, "pages", "learn", Name + ".json")));

    public static IEnumerable<int> Lessons =>
        Enumerable.Range(1, Page["content"].Items.Count(static item => item["type"].AsText == "learn_new"));
}
