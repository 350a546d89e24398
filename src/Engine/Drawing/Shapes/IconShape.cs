using SkiaSharp;

namespace Engine;

/// <summary>The outline of an icon in a square of 24 units: an optional soft part, then the lines.</summary>
public sealed class IconShape(string path, string? soft = null)
{
    public const float ViewBoxSize = 24;
    public const float SoftAlpha = 0.22f;

    internal SKPath Path { get; } = PathData.Parse(path);

    internal SKPath? SoftPath { get; } = soft is null ? null : PathData.Parse(soft);
}
