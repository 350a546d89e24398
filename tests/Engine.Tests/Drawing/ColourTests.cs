/*
 * Checks that web colours are parsed from hex digits or names, and that they survive conversion to
 * HSV and back.
 */
namespace Engine.Tests.Drawing;

public sealed class ColourTests
{
    /// <summary>
    /// Short forms double each digit, so F80 means FF, 88, 00, or 255, 136, 0. Alpha is 255 if left
    /// out.
    /// </summary>
    [Theory]
    [InlineData("#F80", 255, 136, 0, 255)]
    [InlineData("#f808", 255, 136, 0, 136)]
    [InlineData("#FF8800", 255, 136, 0, 255)]
    [InlineData("#FF880040", 255, 136, 0, 64)]
    [InlineData("Tomato", 255, 99, 71, 255)]
    [InlineData("darkgrey", 169, 169, 169, 255)]
    public void ParsesWebColours(string text, byte r, byte g, byte b, byte a) =>
        Assert.Equal(new Colour32(r, g, b, a), (Colour32)Colour.Parse(text));

    /// <summary>
    /// "#+12345" has a valid length, but a number parser might accept its sign.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("#")]
    [InlineData("#12345")]
    [InlineData("#GGGGGG")]
    [InlineData("#+12345")]
    [InlineData("7")]
    [InlineData("WindowText")]
    public void RejectsInvalidColours(string text) => Assert.False(Colour.TryParse(text, out _));

    [Fact]
    public void ConvertsToHsvAndBack()
    {
        // Grey and black have no hue of their own, yet must come back unchanged.
        foreach (var text in (string[])["#3380E6", "#E61A4D", "#66CC1A", "#808080", "#000000"])
        {
            var (hue, saturation, value) = Colour.Parse(text).ToHsv();
            Assert.Equal((Colour32)Colour.Parse(text), (Colour32)Colour.FromHsv(hue, saturation, value));
        }
    }
}
