using SkiaSharp;

namespace Engine;

/// <summary>Converts matrices and colours to those of Skia, the library that draws.</summary>
internal static class SkiaExtension
{
    public static SKMatrix ToSkia(this Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    public static SKColorF ToSkia(this Colour colour) => new(colour.R, colour.G, colour.B, colour.A);
}
