using Orvo.Core.Extensions;

namespace Spare.Tests;

public sealed class JsonPatchingTests
{
    [Theory]
    [InlineData("""{"a":1,"b":{"c":2}}""", """{"b":{"d":3}}""", """{"a":1,"b":{"c":2,"d":3}}""")]
    [InlineData("""{"a":1,"b":{"c":2}}""", """{"b":{"@replace":true,"d":3}}""", """{"a":1,"b":{"d":3}}""")]
    [InlineData("""{"a":1,"b":{"c":2}}""", """{"a":null,"b":{"@remove":true}}""", """{"a":1}""")]
    [InlineData("""{}""", """{"x":{"@remove":true}}""", """{"x":{"@remove":true}}""")]
    [InlineData("""{"a":1}""", """{"a":{"@replace":true}}""", """{"a":{"@replace":true}}""")]
    [InlineData("[1,2,3]", """[null,{"@remove":true}]""", "[1,3]")]
    [InlineData("[1,2,3]", """{"5":7}""", "[1,2,3,7]")]
    [InlineData("[1,2,3]", """{"-1":7," +1 ":8}""", "[1,8,3,7]")]
    [InlineData("[1,2,3]", """{"first":7}""", "[1,2,3]")]
    [InlineData("[1,null,2]", "[]", "[1,2]")]
    [InlineData("[1,2]", """{"0":{"@remove":true},"1":5}""", "[5]")]
    [InlineData("""[{"a":1}]""", """[{"b":2},3]""", """[{"a":1,"b":2},3]""")]
    public void MergesAPatchIntoADocument(string document, string patch, string merged)
    {
        var (below, above) = (JsonNode.Parse(document), JsonNode.Parse(patch));
        Assert.Equal(merged, below.Merge(above).ToJson());
        Assert.Equal((document, patch), (below.ToJson(), above.ToJson()));
    }
}
