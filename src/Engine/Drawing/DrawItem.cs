using SkiaSharp;

namespace Engine;

/// One graphic in the order of drawing.
internal readonly record struct DrawItem(
    Graphic Graphic, Matrix3x2 Place, Vector2 Size, float Alpha, int Clip, SKRectI Bounds, bool TakesHits);

/// A mask in force, inside the one that its parent index names. -1 is none.
internal readonly record struct ClipItem(int Parent, Mask Mask, Matrix3x2 Place, Vector2 Size, SKRectI Bounds, int Hash);
