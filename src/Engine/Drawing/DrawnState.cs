using SkiaSharp;

namespace Engine;

/// Where a graphic was drawn, to see whether it has moved since.
internal struct DrawnState
{
    public Matrix3x2 Place;
    public Vector2 Size;
    public float Alpha;
    public int ClipHash;
    public SKRectI Bounds;
    public int Pass;
}
