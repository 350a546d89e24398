using SkiaSharp;

namespace Support;

/// What the last frame has drawn, without a file in between.
internal static class PixelExtension
{
    /// From the upper left corner.
    public static Colour32 PixelAt(this HeadlessHost host, int x, int y)
    {
        using var pixels = host.Look().Picture.PeekPixels();
        SKColor colour = pixels.GetPixelColor(x, y);
        return new(colour.Red, colour.Green, colour.Blue, colour.Alpha);
    }

    /// Four bytes for each pixel.
    public static byte[] Pixels(this HeadlessHost host)
    {
        using var pixels = host.Look().Picture.PeekPixels();
        return pixels.GetPixelSpan().ToArray();
    }
}
