using SkiaSharp;

namespace Engine;

/// <summary>A shape as drawing programs write it: path data in a box of this size, y growing downwards.</summary>
public sealed class OutlineShape(string path, float width, float height)
{
    public Vector2 Size { get; } = new(width, height);

    public SKPath Path { get; } = PathData.Parse(path);
}
