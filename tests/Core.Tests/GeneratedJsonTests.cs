/*
 * Checks the reading and writing code that GenerateJson adds to records. Shape covers the kinds of
 * members: inherited, optional, renamed, nested and lists.
 */
namespace Core.Tests;

public abstract record Item
{
    public string Type { get; init; } = "";
}

[GenerateJson("ring", "disc")]
internal sealed partial record Shape(
    float Radius = 1, int? SideCount = null, bool IsFilled = false, [JsonName("colourName")] string Colour = "red",
    JsonNode? Rest = null, Point? Centre = null) : Item
{
    public IReadOnlyList<string> Tags { get; init; } = [];
    public IReadOnlyList<Point> Corners { get; init; } = [];
}

[GenerateJson]
internal sealed partial record Point(int X = 0, int Y = 0);

public sealed class GeneratedJsonTests
{
    /// <summary>
    /// The texts are compared as a whole, so the order of members counts. Only values that differ
    /// from their default are written: a side count of 0 differs from null, and an empty colour
    /// from red.
    /// </summary>
    [Theory]
    [InlineData("""{"type":"ring"}""")]
    [InlineData("""{"type":"disc","radius":0.5,"side_count":0,"is_filled":true,"colourName":""}""")]
    [InlineData("""{"type":"ring","rest":{"a":[1]},"centre":{"y":2},"tags":["a","b"],"corners":[{"x":1},{}]}""")]
    public void ReadsAndWritesMembersThatDifferFromTheirDefaults(string json) =>
        Assert.Equal(json, new Shape(JsonNode.Parse(json)).ToJson().ToJson());

    [Fact]
    public void MissingMembersKeepTheirDefaults()
    {
        // The radius is converted from text, and the unknown member is dropped. Without a type,
        // the first name in the attribute, ring, applies and is written.
        Shape shape = new(JsonNode.Parse("""{"radius":"2","unknown":1}"""));
        Assert.Equal((2, null, "red", null, 0), (shape.Radius, shape.SideCount, shape.Colour, shape.Rest, shape.Tags.Count));
        Assert.Equal("""{"type":"ring","radius":2.0}""", shape.ToJson().ToJson());
    }
}
