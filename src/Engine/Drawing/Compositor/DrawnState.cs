using SkiaSharp;

namespace Engine;

/// <summary>Where something was drawn in the last pass, to see whether it has moved since.</summary>
internal record struct DrawnState(Matrix3x2 Place, Vector2 Size, float Alpha, int Clip, SKRectI Bounds, int Pass)
{
    /// <summary>The pass whose list holds it.</summary>
    public int LastPass;
}
