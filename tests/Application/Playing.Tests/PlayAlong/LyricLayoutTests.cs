using Tirro.PlayAlong;

namespace Playing.Tests;

/// <summary>Lays out the words of a bar on a line with a width of 300, on which the bar reaches from 20 to 280. A word
/// is written as "width@time".</summary>
public sealed class LyricLayoutTests
{
    private static TirroLyricsLayoutProcessor Read(string words)
    {
        float[][] read = [.. words.Split(' ').Select(static word => word.Split('@').Select(float.Parse).ToArray())];
        TirroLyricsLayoutProcessor line = new(read.Length)
        {
            MeasureMinX = 20, MeasureMaxX = 280, Space = 10, DisplayMinX = 5, DisplayMaxX = 295,
        };
        for (var i = 0; i < read.Length; i++)
            line.SetChunk(i, read[i][1], read[i][0]);
        return line;
    }

    [Theory]
    // Each text is as close to its time as the next one allows.
    [InlineData("50@0 60@0.5 40@0.9", false, true, "30 150 254")]
    [InlineData("100@0.8 100@0.9", true, true, "135 245")]
    // The first one begins too late for the second. From the left edge there is room for both.
    [InlineData("100@0.8 100@0.9", false, false, "228 -")]
    [InlineData("200@0 100@0.5", true, false, "105 -")]
    public void PlacesWordsAtTheirTimes(string words, bool fromLeft, bool fits, string expected)
    {
        var line = Read(words);
        Assert.Equal(fits, line.LayoutInitial(fromLeft));
        line.Distribute();
        var positions = words.Split(' ').Select((_, i) => line.XOf(i)?.ToString("0") ?? "-");
        Assert.Equal(expected, string.Join(' ', positions));
    }
}
