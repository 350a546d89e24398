using SkiaSharp;

namespace Engine;

/// <summary>A shape from SVG path data, in a box of this size with y down.</summary>
public sealed class OutlineShape(string path, float width, float height)
{
    public Vector2 Size { get; } = new(width, height);

    public SKPath Path { get; } = PathData.Parse(path);
}
