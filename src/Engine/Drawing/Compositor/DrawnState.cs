using SkiaSharp;

namespace Engine;

/// Where something was drawn in the last pass, to see whether it has moved since.
internal record struct DrawnState(Matrix3x2 Place, Vector2 Size, float Alpha, int Clip, SKRectI Bounds, int Pass)
{
    /// The pass whose list holds it.
    public int SeenIn;
}
