using SkiaSharp;

namespace Engine;

/// <summary>An item of the display list: a graphic, or the cached layer of a tree.</summary>
/// <param name="Transform">From drawing coordinates (upper left origin, y down) to pixels.</param>
/// <param name="Clip">The index of the innermost mask around the item, or -1.</param>
/// <param name="Bounds">The pixels that the item can cover.</param>
internal readonly record struct DrawItem(
    IDrawable Drawable, Matrix3x2 Transform, Vector2 Size, float Alpha, int Clip, SKRectI Bounds,
    bool IsHitTestVisible);

/// <summary>A mask that clips items.</summary>
/// <param name="Parent">The index of the mask around this one, or -1.</param>
/// <param name="Hash">Differs if this mask or one around it has changed.</param>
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
