using SkiaSharp;

namespace Engine;

/// <summary>One thing in the order of drawing: a graphic, or the kept picture of a whole tree. The place leads from
/// drawing coordinates (upper left origin, y down) to pixels.</summary>
internal readonly record struct DrawItem(
    IDrawn What, Matrix3x2 Place, Vector2 Size, float Alpha, int Clip, SKRectI Bounds, bool TakesHits);

/// <summary>A mask in force, inside the one that its parent index names. -1 is none.</summary>
internal readonly record struct ClipItem(
    int Parent, Mask Mask, Matrix3x2 Place, Vector2 Size, SKRectI Bounds, int Hash);

internal interface IDrawn
{
    ref DrawnState Drawn { get; }

    void Draw(in DrawArea area);

    /// <summary>Adds what has changed since the last pass, in pixels, apart from its place. False if all of it
    /// has.</summary>
    bool AddDamage(Damage damage, in DrawItem item, SKRectI surface);
}
