using SkiaSharp;

namespace Engine;

/// <summary>The outline of an icon in a square of 24 units: the lines, and optionally the area that they enclose, which
/// is drawn below them in a pale tint.</summary>
public sealed class IconShape(string path, string? fill = null)
{
    public const float ViewBoxSize = 24;
    /// <summary>The opacity of the enclosed area, relative to that of the lines.</summary>
    public const float FillAlpha = 0.22f;

    internal SKPath Path { get; } = PathData.Parse(path);

    internal SKPath? FillPath { get; } = fill is null ? null : PathData.Parse(fill);
}
