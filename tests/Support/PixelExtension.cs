using SkiaSharp;

namespace Support;

/// <summary>Reads pixels of the last frame.</summary>
internal static class PixelExtension
{
    /// <summary>Returns the colour at a point, counted from the upper left corner.</summary>
    public static Colour32 ReadPixel(this HeadlessHost host, int x, int y)
    {
        using var pixels = host.Capture().SkiaSurface.PeekPixels();
        SKColor colour = pixels.GetPixelColor(x, y);
        return new(colour.Red, colour.Green, colour.Blue, colour.Alpha);
    }

    /// <summary>Returns all pixels, with four bytes for each.</summary>
    public static byte[] ReadPixels(this HeadlessHost host)
    {
        using var pixels = host.Capture().SkiaSurface.PeekPixels();
        return pixels.GetPixelSpan().ToArray();
    }
}
