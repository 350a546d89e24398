using System.Runtime.CompilerServices;

namespace Orvo.UI.Visual;

/// <summary>Creates smaller and smaller copies of an image, each more blurred than the one before. Rows are from bottom
/// to top.</summary>
internal static class BlurPyramid
{
    /// <summary>The weight of each pixel in the moving average.</summary>
    private const float DecayRate = 0.36754447f;

    /// <summary>Creates the levels, of which the first is the image itself.</summary>
    public static Colour32[][] Build(Colour32[] pixels, int width, int levels)
    {
        var all = new Colour32[levels][];
        all[0] = pixels;
        var level = Array.ConvertAll(pixels, static p => new Vector4(p.R, p.G, p.B, p.A));
        for (var i = 1; i < levels; i++)
        {
            level = Decimate(level, width >> (i - 1));
            all[i] = Array.ConvertAll(level, static p => new Colour32(Round(p.X), Round(p.Y), Round(p.Z), Round(p.W)));
        }

        return all;

        static byte Round(float value) => (byte)(value + 0.5f);
    }

    /// <summary>Blurs an image, and scales it to half its width and height.</summary>
    public static Vector4[] Decimate(Vector4[] pixels, int width)
    {
        var height = pixels.Length / width;
        pixels = [.. pixels];
        for (var y = 0; y < height; y++)
            SmoothRow(pixels.AsSpan(y * width, width));
        // Smooths the columns in both directions, a whole row at a time.
        for (var y = 1; y < height; y++)
            SmoothByPreviousRow(pixels.AsSpan((y - 1) * width, width), pixels.AsSpan(y * width, width));
        for (var y = height - 2; y >= 0; y--)
            SmoothByPreviousRow(pixels.AsSpan((y + 1) * width, width), pixels.AsSpan(y * width, width));

        var halfWidth = width / 2;
        var halfHeight = height / 2;
        var half = new Vector4[halfWidth * halfHeight];
        for (var y = 0; y < halfHeight; y++)
        {
            for (var x = 0; x < halfWidth; x++)
                half[y * halfWidth + x] = pixels[2 * y * width + 2 * x];
        }

        return half;
    }

    /// <summary>Replaces the pixels by a moving average from left to right, and then back, so that nothing is
    /// shifted.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void SmoothRow(Span<Vector4> row)
    {
        var mean = row[0];
        for (var x = 0; x < row.Length; x++)
            row[x] = mean += (row[x] - mean) * DecayRate;
        mean = row[^1];
        for (var x = row.Length - 1; x >= 0; x--)
            row[x] = mean += (row[x] - mean) * DecayRate;
    }

    /// <summary>Continues the moving average of each column by one row.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void SmoothByPreviousRow(ReadOnlySpan<Vector4> previousRow, Span<Vector4> row)
    {
        for (var x = 0; x < row.Length; x++)
            row[x] = previousRow[x] + (row[x] - previousRow[x]) * DecayRate;
    }
}
