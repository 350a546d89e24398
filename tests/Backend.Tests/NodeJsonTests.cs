/*
 * Writes trees into a NodeStore and reads them back in two ways, as a stream from ReadJson and as
 * a value from Read. Both must agree with what was written, also for lists with many gaps. Each
 * test has a CloudFile in a temporary folder of its own, which is closed before that folder is
 * deleted.
 */
namespace Backend.Tests;

public sealed class NodeJsonTests
{
    [Theory]
    [InlineData("null")]
    [InlineData("5")]
    [InlineData("[1,[2,[3]],null,{\"a\":4}]")]
    [InlineData("{\"a\":{\"x\":1,\"y\":{\"z\":2}},\"a!\":{\"x\":4},\"a-b\":3,\"b\":5.0}")]
    [InlineData("{\"a\":[0,1,2,3,4,5,6,7,8,9,10],\"a b\":[\"\\\"\\n\"],\"a-b\":{\"c\":[[[true]],[null,6]]}}")]
    public void ANodeIsTheSameAsJsonAndAsAValue(string json)
    {
        var folder = Directory.CreateTempSubdirectory("nodes");
        using (CloudFile file = new(Path.Combine(folder.FullName, "cloud.db")))
        {
            NodeStore nodes = new(file);
            // Lies beside the node, so a read that goes too far would show it.
            nodes.Write("default", new(["other"], "not asked for"));
            nodes.Write("default", new(["node"], Tree.FromJson(JsonNode.Parse(json))));
            using StreamReader stored = new(nodes.ReadJson("default", ["node"], 100));
            var read = stored.ReadToEnd();
            // The stream is parsed again before the comparison, so its own layout may differ from
            // the given text.
            Assert.Equal(json, Tree.ToJson(Tree.FromJson(JsonNode.Parse(read))).ToJson());
            Assert.Equal(json, Tree.ToJson(nodes.Read("default", ["node"])).ToJson());
        }

        folder.Delete(recursive: true);
    }

    [Fact]
    public void AFewItemsMakeNoListOfMillions()
    {
        var folder = Directory.CreateTempSubdirectory("nodes");
        using (CloudFile file = new(Path.Combine(folder.FullName, "cloud.db")))
        {
            NodeStore nodes = new(file);
            foreach (var gap in new[] { 5, 700 })
            {
                nodes.Write("default", new(["node", $"{gap}"], new List<object?> { 0L }));
                for (var i = 1; i < 100; i++)
                    nodes.Write("default", new(["node", $"{gap}", $"{i * gap}"], (long)i));
            }

            using var stored = nodes.ReadJson("default", ["node"], 1000);
            // As a list, the items with a gap of 700 would fill 69,301 places, over 340,000
            // characters of nulls.
            Assert.InRange(stored.Length, 1000, 10_000);
            // One of them is still a list, as it was written.
            var read = nodes.Read("default", ["node"]);
            // The last item has the value 99 and stands at 99 * 5 = 495 or 99 * 700 = 69300.
            Assert.Equal(99L, Assert.IsType<List<object?>>(Tree.At(read, ["5"]))[495]);
            Assert.Equal(99L, Assert.IsType<SortedDictionary<string, object>>(Tree.At(read, ["700"]))["69300"]);
        }

        folder.Delete(recursive: true);
    }
}
