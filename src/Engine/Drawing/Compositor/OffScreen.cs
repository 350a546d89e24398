using SkiaSharp;

namespace Engine;

/// <summary>Pixels to draw on, all of one kind, so that one is copied onto another without a change.</summary>
public static class OffScreen
{
    public static SKSurface Create(int width, int height) => SKSurface.Create(InfoOf(width, height));

    public static SKImageInfo InfoOf(int width, int height) =>
        new(Math.Max(1, width), Math.Max(1, height), SKColorType.Bgra8888, SKAlphaType.Premul);
}
