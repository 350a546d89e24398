using SkiaSharp;

namespace Engine;

/// <summary>Creates surfaces for drawing off screen, all in the same pixel format, so that they can be copied without
/// conversion.</summary>
public static class OffScreenSurface
{
    public static SKSurface Create(int width, int height) => SKSurface.Create(CreateInfo(width, height));

    public static SKImageInfo CreateInfo(int width, int height) =>
        new(Math.Max(1, width), Math.Max(1, height), SKColorType.Bgra8888, SKAlphaType.Premul);
}
