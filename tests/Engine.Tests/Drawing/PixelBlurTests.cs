/*
 * Blurs a picture with one vertical edge and measures the result in a single row. The steps
 * between neighbouring pixels are treated as a distribution: its mean is the position of the edge
 * and its standard deviation is the width of the blur.
 */
namespace Engine.Tests.Drawing;

public sealed class PixelBlurTests
{
    /// <summary>The edge becomes a slope of the requested width at the same position, and plain areas stay
    /// unchanged.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2.5f)]
    [InlineData(4)]
    [InlineData(8)]
    public void BlursAnEdgeByTheGivenSigma(float sigma)
    {
        const int width = 200, height = 64, edge = 100;
        using PixelBlur blur = new(width, height);
        // Four bytes make a pixel, so i / 4 % width is the column.
        for (var i = 0; i < blur.Pixels.Length; i++)
            blur.Pixels[i] = (byte)(i / 4 % width < edge ? 40 : 200);

        blur.Blur(sigma);

        var row = blur.Pixels.Slice(30 * width * 4, width * 4);
        var (sum, middle, square) = (0.0, 0.0, 0.0);
        for (var x = 1; x < width; x++)
        {
            var rise = row[x * 4] - row[x * 4 - 4];
            (sum, middle, square) = (sum + rise, middle + rise * x, square + rise * (double)x * x);
        }

        middle /= sum;
        Assert.InRange(middle, edge - 0.6, edge + 0.6);
        Assert.InRange(Math.Sqrt(square / sum - middle * middle), sigma * 0.8, sigma * 1.2);
        // Columns 2 and 198 are far from the edge and keep 40 and 200.
        Assert.InRange(row[8], 38, 42);
        Assert.InRange(row[^8], 198, 202);
    }
}
