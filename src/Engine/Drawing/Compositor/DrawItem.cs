using SkiaSharp;

namespace Engine;

/// <summary>An item of the display list: a graphic, or the cached layer of a tree. The matrix transforms drawing
/// coordinates (upper left origin, y down) to pixels. `Clip` is the index of the innermost mask around the item, or
/// -1.</summary>
internal readonly record struct DrawItem(
    IDrawable Drawable, Matrix3x2 Transform, Vector2 Size, float Alpha, int Clip, SKRectI Bounds,
    bool IsHitTestVisible);

/// <summary>A mask that clips items. Its parent is the index of the mask around it, or -1.</summary>
internal readonly record struct ClipItem(
    int Parent, Mask Mask, Matrix3x2 Transform, Vector2 Size, SKRectI Bounds, int Hash);

/// <summary>The content of an item: a graphic, or a cached layer.</summary>
internal interface IDrawable
{
    ref DrawnState Drawn { get; }

    void Draw(in DrawArea area);

    /// <summary>Adds the parts that have changed since the last pass, in pixels, for an item that hasn't moved. Returns
    /// false if all of it has changed.</summary>
    bool AddDamage(Damage damage, in DrawItem item, SKRectI surface);
}
