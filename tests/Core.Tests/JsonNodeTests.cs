/*
 * Checks the JSON classes and the guards for XML and paths. JsonNode is tested for faithful text,
 * lenient conversion, editing and strict parsing, and JsonRecord for turning structs into nodes
 * and back. Input that is invalid or nested too deeply must end in an exception that can be
 * caught.
 */
namespace Core.Tests;

public sealed class JsonNodeTests
{
    [Fact]
    public void WritesADocumentAsItWasRead()
    {
        // Numbers keep their spelling, such as 1.50 and 1e3. The long number is the largest that
        // fits a long, and a double would round it.
        const string json = """{"z":1.50,"a":[9223372036854775807,-0.0,1e3,true,null,"ü \" \n ☃"],"b":{}}""";
        Assert.Equal(json, JsonNode.Parse(json).ToJson());
        Assert.Equal(long.MaxValue, JsonNode.Parse(json)["a"][0].AsLong);
        // Half of a surrogate pair can't be encoded, so writing replaces it with U+FFFD. Parsing
        // is stricter and rejects such an escape, as tested below.
        Assert.Equal("\uFFFD", JsonNode.Parse(((JsonNode)"\uD83C").ToJson()).AsText);
    }

    [Fact]
    public void ConvertsValuesAndTellsMissingFromNull()
    {
        // Conversions don't fail: true counts as 1, 2.5 becomes 2 as a whole number, and "FALSE"
        // is false in any case of letters, while the texts "12" and the number 2.5 are true.
        var node = JsonNode.Parse("""{"text":"12","yes":true,"nothing":null,"half":2.5,"no":"FALSE"}""");
        Assert.Equal((12, 1, 2, "2.5", "true"),
            (node["text"].AsInt, node["yes"].AsInt, node["half"].AsInt, node["half"].AsText, node["yes"].AsText));
        Assert.Equal((true, false, true), (node["text"].AsBool, node["no"].AsBool, node["half"].AsBool));
        // Looking below a missing member gives another missing node, so a chain needs no checks in
        // between. Null is different: it exists.
        var deep = node["none"]["such"][3];
        Assert.Equal(("", 0, false, 0), (deep.AsText, deep.AsInt, deep.AsBool, deep.Count));
        Assert.Equal((false, true, true), (node["none"].Exists, node["nothing"].Exists, node["nothing"].IsNull));
    }

    [Fact]
    public void EditingKeepsTheOrderAndCopiesAreIndependent()
    {
        var node = JsonNode.Object();
        for (var i = 0; i < 20; i++)
            node[$"k{i}"] = i;
        node.Remove("k3");
        // A replaced member keeps its place, and a removed one leaves no gap in the order.
        node["k5"] = JsonNode.Array(1, "x");
        Assert.Equal("k0 k1 k2 k4 k5", string.Join(' ', node.Members.Take(5).Select(m => m.Key)));
        Assert.Equal(19, node["k19"].AsInt);

        var copy = node.DeepCopy();
        copy["k5"].Add(2.0);
        Assert.Equal("""[1,"x"]""", node["k5"].ToJson());
        Assert.Equal("""[1,"x",2.0]""", copy["k5"].ToJson());
        // Reading through a missing member is allowed, but writing is not: the new child would
        // have no parent to belong to.
        Assert.Throws<InvalidOperationException>(() => node["absent"]["child"] = 1);
    }

    /// <summary>
    /// In turn: an object that is not closed, text after the end, no value at all, a leading zero,
    /// and half of a surrogate pair.
    /// </summary>
    [Theory]
    [InlineData("{\"a\":1")]
    [InlineData("{\"a\":1} x")]
    [InlineData("")]
    [InlineData("[01]")]
    [InlineData("[\"\\ud800\"]")]
    public void RejectsInvalidText(string json) => Assert.Throws<FormatException>(() => JsonNode.Parse(json));

    [Fact]
    public void ConvertsSequences()
    {
        // The division makes each array one of doubles, so the 3 is written as 3.0.
        var members = new[] { 1, 2 }.Select(n => KeyValuePair.Create($"n{n}", new[] { n / 2.0, 3 }.ToJsonArray()));
        Assert.Equal("""{"n1":[0.5,3.0],"n2":[1.0,3.0]}""", members.ToJsonObject().ToJson());
    }

    /// <summary>
    /// Valid JSON numbers stay as they are, and signs, zeros and points that JSON forbids are
    /// corrected. No number results from "1-2", nor from 1e999, which exceeds the range of a
    /// double.
    /// </summary>
    [Theory]
    [InlineData("1.50", "1.50")]
    [InlineData("+1", "1")]
    [InlineData(".5", "0.5")]
    [InlineData("007", "7")]
    [InlineData("-1e2", "-1e2")]
    [InlineData("1-2", null)]
    [InlineData("1e999", null)]
    public void NumbersKeepTheirTextIfItIsValid(string text, string? expected)
    {
        Assert.Equal(expected is not null, JsonNode.TryCreateNumber(text, out var number));
        Assert.Equal(expected ?? "", number.AsText);
    }

    /// <summary>
    /// JsonRecord works on the fields, so each one here stands for a kind of value it must handle.
    /// </summary>
    private struct Result
    {
        public string? Title;
        public int[] Counts;
        public float Share;
        public DayOfWeek Day;
        public bool? Passed;
        public JsonNode? Extra;
    }

    [Fact]
    public void ReadsAndWritesRecords()
    {
        Result result = new()
        {
            Title = "Sö", Counts = [1, 2], Share = 0.1f, Day = DayOfWeek.Friday, Passed = false, Extra = "x",
        };
        var json = JsonRecord.ToJson(result);
        Assert.Equal(
            """{"Title":"Sö","Counts":[1,2],"Share":0.1,"Day":"Friday","Passed":false,"Extra":"x"}""", json.ToJson());
        // The texts are compared and not the structs, because arrays are only equal if they are
        // the same object.
        Assert.Equal(json.ToJson(), JsonRecord.ToJson(JsonRecord.FromJson<Result>(json)).ToJson());

        // Names match regardless of case, and values are converted to the type of the field. The
        // day is missing and "new" is unknown, and neither is an error.
        var stored = JsonNode.Parse(
            """{"title":7,"counts":[1.0,"2"],"share":"0.5","passed":true,"extra":{"a":1},"new":[{}]}""");
        var read = JsonRecord.FromJson<Result>(stored);
        Assert.Equal(("7", 0.5f, true, 1), (read.Title, read.Share, read.Passed, read.Extra!["a"].AsInt));
        Assert.Equal([1, 2], read.Counts);
        Assert.Throws<FormatException>(() => JsonRecord.FromJson<Result>(JsonNode.Array()));
    }

    [Fact]
    public void IgnoresTheDocumentTypeOfXml()
    {
        const string type = """<!DOCTYPE score SYSTEM "file:///score.dtd" [<!ENTITY e SYSTEM "file:///secret">]>""";
        // The document type names files that must not be opened. It is skipped, and the rest is
        // read as usual.
        var xml = SafeXml.Parse($"""<?xml version="1.0"?>{type}<score><part id="a"/><part id="b">x</part></score>""");
        Assert.Equal("x", xml.SelectSingleNode("score/part[@id='b']")?.InnerText);
        // As the declaration is ignored, the entity is undefined and can't bring in the file.
        Assert.Throws<System.Xml.XmlException>(() => SafeXml.Parse($"{type}<score>&e;</score>"));
    }

    [Fact]
    public void LimitsNesting()
    {
        // A parser that calls itself for each level would exhaust the stack, which can't be
        // caught. 256 levels are still accepted.
        Assert.Throws<FormatException>(() => JsonNode.Parse(new string('[', 100_000)));
        JsonNode.Parse(new string('[', 256) + new string(']', 256));
        Assert.Throws<System.Xml.XmlException>(() => SafeXml.Parse(
            string.Concat(Enumerable.Repeat("<a>", 100_000)) + string.Concat(Enumerable.Repeat("</a>", 100_000))));
        // An array that contains itself has no end, so copying and writing must stop with an
        // exception as well.
        var ring = JsonNode.Array();
        ring.Add(ring);
        Assert.Throws<InvalidOperationException>(ring.DeepCopy);
        Assert.Throws<InvalidOperationException>(() => ring.ToJson());
    }

    /// <summary>
    /// Two dots are only refused as a whole segment, so "a..b" is a valid name. Backslashes
    /// separate segments too, and a space after the dots does not disguise them. Absolute paths,
    /// colons and the empty path are refused.
    /// </summary>
    [Theory]
    [InlineData("song/a.json", true)]
    [InlineData("a..b/c", true)]
    [InlineData("../a", false)]
    [InlineData("a/../../b", false)]
    [InlineData("a\\..\\b", false)]
    [InlineData(".. /a", false)]
    [InlineData("/etc/hosts", false)]
    [InlineData("file:a", false)]
    [InlineData("", false)]
    public void AcceptsOnlyPathsBelowTheirFolder(string path, bool expected) =>
        Assert.Equal(expected, SafePath.IsBelow(path));
}
