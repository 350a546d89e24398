using SkiaSharp;

namespace Support;

/// <summary>What the last frame has drawn, without a file in between.</summary>
internal static class PixelExtension
{
    /// <summary>From the upper left corner.</summary>
    public static Colour32 PixelAt(this HeadlessHost host, int x, int y)
    {
        using var pixels = host.Capture().Picture.PeekPixels();
        SKColor colour = pixels.GetPixelColor(x, y);
        return new(colour.Red, colour.Green, colour.Blue, colour.Alpha);
    }

    /// <summary>Four bytes for each pixel.</summary>
    public static byte[] Pixels(this HeadlessHost host)
    {
        using var pixels = host.Capture().Picture.PeekPixels();
        return pixels.GetPixelSpan().ToArray();
    }
}
