/*
 * Checks the encoding and decoding of BlurHash texts: single colours there and back, the
 * orientation and mean of a picture, and the refusal of malformed texts.
 */
namespace Spare.Tests;

public sealed class BlurHashTests
{
    [Theory]
    [InlineData("000000", 0)]
    [InlineData("00TSUA", 1)]
    public void OneComponentGivesOneColour(string hash, float light)
    {
        var pixels = Enumerable.Repeat((Colour32)new Colour(light, light, light), 6).ToArray();
        Assert.Equal(pixels, BlurHash.Decode(hash, 3, 2).Select(c => (Colour32)c));
        Assert.Equal(hash, BlurHash.Encode(pixels, 3, 2, 1, 1));
    }

    [Fact]
    public void DecodesABlurredPictureInTheSameOrientation()
    {
        const int size = 16;
        var pixels = new Colour32[size * size];
        // Red depends on the row and green on the column, so a flip either way would show in the
        // corners sampled below.
        for (var i = 0; i < pixels.Length; i++)
            pixels[i] = new((byte)(i / size < 8 ? 220 : 20), (byte)(i % size < 8 ? 200 : 40), 90);

        var hash = BlurHash.Encode(pixels, size, size);
        var back = BlurHash.Decode(hash, size, size);

        var (lowerLeft, upperRight) = (back[2 * size + 2], back[13 * size + 13]);
        Assert.InRange(lowerLeft.R, 0.7f, 1);
        Assert.InRange(lowerLeft.G, 0.6f, 1);
        Assert.InRange(upperRight.R, 0, 0.35f);
        Assert.InRange(upperRight.G, 0, 0.4f);
        // The mean is taken in linear light: 220 and 20 give about 0.636, while averaging the
        // bytes would give 0.47.
        Assert.InRange(BlurHash.Mean(hash).R, 0.6f, 0.68f);
    }

    /// <summary>
    /// Empty, one character short, one too many, and a character outside the alphabet.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("00TSU")]
    [InlineData("00TSUAA")]
    [InlineData("00TS\"A")]
    public void RejectsInvalidHashes(string text) =>
        Assert.Throws<FormatException>(() => BlurHash.Decode(text, 4, 4));
}
