namespace Backend.Tests;

public class NodeStoreTests : DevicesTest
{
    /// <summary>As names come in databases: by their bytes.</summary>
    private static readonly string[] Names =
        ["a", "a-b", "a!", "b", "0", "1", "2", "10", "é", "\uFFFD", "\U0001F3B8", new('n', 300)];

    [Fact]
    public void WhateverIsWrittenIsStoredAsAValueWouldHoldIt()
    {
        using var store = OpenStore();
        NodeStore nodes = new(store);
        Random chance = new(7);
        object? expected = null;
        for (var i = 0; i < 500; i++)
        {
            string[] path = [.. Enumerable.Range(0, chance.Next(1, 5)).Select(_ => Name())];
            NodeWrite write = new(path, Tree.Normalise(Any(3)));
            if (chance.Next(4) > 0)
            {
                nodes.Write("default", write);
                expected = Tree.After(expected, [], [write]);
            }
            else
            {
                expected = Tree.After(expected, [], nodes.Add("default", write));
            }

            Assert.Equal(Tree.At(expected, path) is not null, nodes.Has("default", path));
            Check(path);
            if (i % 10 == 0)
                Check([]);
        }

        Assert.False(nodes.Has("workflow", []));

        void Check(string[] path)
        {
            var json = Tree.ToJson(Tree.At(expected, path)).ToJson();
            Assert.Equal(json, Tree.ToJson(nodes.Read("default", path)).ToJson());
            using StreamReader stored = new(nodes.ReadJson("default", path, int.MaxValue));
            Assert.Equal(json, Tree.ToJson(Tree.FromJson(JsonNode.Parse(stored.ReadToEnd()))).ToJson());
        }

        string Name() => Names[chance.Next(Names.Length)];

        object? Any(int depth) => chance.Next(depth == 0 ? 4 : 8) switch
        {
            0 => null,
            1 => 7,
            2 => "\0\"é",
            3 => new string('x', chance.Next(1000)),
            4 => Enumerable.Range(0, chance.Next(5)).Select(_ => Any(depth - 1)),
            // More than a row holds.
            5 when depth == 1 => Enumerable.Range(0, chance.Next(300)).ToDictionary(i => $"{Name()}{i}", _ => Any(0)),
            _ => Names.Where(_ => chance.Next(3) == 0).ToDictionary(static name => name, _ => Any(depth - 1)),
        };
    }

    private protected virtual CloudStore OpenStore() => new Backend.CloudFile(CloudFile);
}
