/*
 * Reads one pixel of the stage's current surface through Skia and converts its four channels to a
 * Colour32.
 */
using SkiaSharp;

namespace Engine.Tests.Drawing;

internal static class PixelExtension
{
    /// From the upper left corner.
    public static Colour32 PixelAt(this HeadlessHost host, int x, int y)
    {
        using var pixels = host.Stage.Surface.Picture.PeekPixels();
        SKColor colour = pixels.GetPixelColor(x, y);
        return new(colour.Red, colour.Green, colour.Blue, colour.Alpha);
    }
}
