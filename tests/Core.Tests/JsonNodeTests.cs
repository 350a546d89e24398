namespace Core.Tests;

public sealed class JsonNodeTests
{
    [Fact]
    public void ADocumentComesBackAsItWas()
    {
        const string json = """{"z":1.50,"a":[9223372036854775807,-0.0,1e3,true,null,"ü \" \n ☃"],"b":{}}""";
        Assert.Equal(json, JsonNode.Parse(json).ToJson());
        Assert.Equal(long.MaxValue, JsonNode.Parse(json)["a"][0].AsLong);
    }

    [Fact]
    public void ReadingIsLenientButTellsMissingFromNull()
    {
        var node = JsonNode.Parse("""{"text":"12","yes":true,"nothing":null,"half":2.5}""");
        Assert.Equal((12, 1, 2, "2.5", "true"),
            (node["text"].AsInt, node["yes"].AsInt, node["half"].AsInt, node["half"].AsText, node["yes"].AsText));
        var deep = node["no"]["such"][3];
        Assert.Equal(("", 0, false, 0), (deep.AsText, deep.AsInt, deep.AsBool, deep.Count));
        Assert.Equal((false, true, true), (node["no"].Exists, node["nothing"].Exists, node["nothing"].IsNull));
    }

    [Fact]
    public void EditingKeepsTheOrderAndACopySharesNothing()
    {
        var node = JsonNode.Object();
        for (var i = 0; i < 20; i++)
            node[$"k{i}"] = i;
        node.Remove("k3");
        node["k5"] = JsonNode.Array(1, "x");
        Assert.Equal("k0 k1 k2 k4 k5", string.Join(' ', node.Members.Take(5).Select(m => m.Key)));
        Assert.Equal(19, node["k19"].AsInt);

        var copy = node.DeepCopy();
        copy["k5"].Add(2.0);
        Assert.Equal("""[1,"x"]""", node["k5"].ToJson());
        Assert.Equal("""[1,"x",2.0]""", copy["k5"].ToJson());
        Assert.Throws<InvalidOperationException>(() => node["absent"]["child"] = 1);
    }

    [Theory]
    [InlineData("{\"a\":1")]
    [InlineData("{\"a\":1} x")]
    [InlineData("")]
    [InlineData("[01]")]
    public void BrokenTextIsAFormatError(string json) => Assert.Throws<FormatException>(() => JsonNode.Parse(json));

    [Fact]
    public void NestingHasALimit()
    {
        Assert.Throws<FormatException>(() => JsonNode.Parse(new string('[', 100_000)));
        JsonNode.Parse(new string('[', 256) + new string(']', 256));
    }

    [Theory]
    [InlineData("song/a.json", true)]
    [InlineData("a..b/c", true)]
    [InlineData("../a", false)]
    [InlineData("a/../../b", false)]
    [InlineData("a\\..\\b", false)]
    [InlineData("/etc/hosts", false)]
    [InlineData("file:a", false)]
    [InlineData("", false)]
    public void OnlyPathsThatStayBelowTheirFolderPass(string path, bool expected) =>
        Assert.Equal(expected, SafePath.IsBelow(path));
}
