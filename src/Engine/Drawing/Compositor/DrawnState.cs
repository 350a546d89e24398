using SkiaSharp;

namespace Engine;

/// <summary>Where and how an item was drawn in the last pass, to find out whether it has changed.</summary>
/// <param name="Clip">A hash of the masks around the item.</param>
/// <param name="Pass">The pass in which these values were stored.</param>
internal record struct DrawnState(Matrix3x2 Transform, Vector2 Size, float Alpha, int Clip, SKRectI Bounds, int Pass)
{
    /// <summary>The last pass in which the item was in the list.</summary>
    public int ListedPass;
}
