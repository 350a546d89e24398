/*
 * Publishes workflow graphs as JSON files in the content folder and compares the keys that a newly
 * opened device then reads. The three rounds depend on their order, because a key can outlast its
 * file from an earlier round. A new device name per round makes the folder be read again.
 */
namespace Backend.Tests;

/// <summary>Each cloud reads the folder of graphs when it opens the file.</summary>
public sealed class PublishedGraphTests : DevicesTest
{
    /// <summary>A running workflow would end if its graph were missing.</summary>
    [Fact]
    public async Task SkipsInvalidWorkflows()
    {
        var folder = Directory.CreateDirectory(Path.Combine(Folder, "content", "workflows")).FullName;
        string Graph(string words) => $$"""{ "deploy": { "public": true }, "workflow": { "say": "{{words}}" } }""";
        Publish("come-back", Graph("Hello"));
        Publish("goal", Graph("Well done"));
        Assert.Equal(["come-back", "goal"], await Published("first"));

        // The surplus brace breaks the JSON, so come-back keeps its earlier entry, while the
        // deleted goal disappears. Neither spring.2026 nor buttons, which has a key with a dot, is
        // added.
        Publish("come-back", Graph("Hello") + "}");
        Publish("spring.2026", Graph("Spring"));
        Publish("buttons", """{ "deploy": { "public": true }, "OnButton": { "Yes.": "on" } }""");
        File.Delete(Path.Combine(folder, "goal.json"));
        Publish("new", Graph("New"));
        Assert.Equal(["come-back", "new"], await Published("second"));

        Directory.Delete(folder, recursive: true);
        Assert.Equal(["come-back", "new"], await Published("third"));

        void Publish(string name, string json) => File.WriteAllText(Path.Combine(folder, name + ".json"), json);

        async Task<IEnumerable<string?>> Published(string device)
        {
            var flows = await (await SignedIn(device)).Workflows.Root.Child("tov/v1/flows").GetValueAsync();
            return [.. flows.Children.Select(static graph => graph.Key)];
        }
    }
}
