namespace Tirro.UI;

/// <summary>Places rectangles in their parent. Lengths are in logical pixels, from the edge in the method's
/// name.</summary>
internal static class Anchored
{
    private static readonly Vector2 TopLeftCorner = new(0, 1);

    /// <summary>Places a rectangle by the distance from the upper left corner, with y downwards.</summary>
    public static RectNode TopLeft(float x, float y, float width, float height) =>
        new() { Anchor = TopLeftCorner, Pivot = TopLeftCorner, Position = new(x, -y), SizeDelta = new(width, height) };

    /// <summary>Places a rectangle by the distance from the upper right corner, with y downwards.</summary>
    public static RectNode TopRight(float x, float y, float width, float height) =>
        new() { Anchor = Vector2.One, Pivot = Vector2.One, Position = new(-x, -y), SizeDelta = new(width, height) };

    /// <summary>Places a rectangle in the middle of the parent, moved by x to the right and by y upwards.</summary>
    public static RectNode Middle(float width, float height, float x = 0, float y = 0) =>
        new() { Position = new(x, y), SizeDelta = new(width, height) };

    /// <summary>Places a rectangle at the upper edge, as wide as the parent except for the margins.</summary>
    public static RectNode Top(float height, float y = 0, float margin = 0) => new()
    {
        AnchorMin = new(0, 1), AnchorMax = Vector2.One, Pivot = new(0.5f, 1), Position = new(0, -y),
        SizeDelta = new(-2 * margin, height),
    };

    /// <summary>Places a rectangle at the lower edge, as wide as the parent except for the margins.</summary>
    public static RectNode Bottom(float height, float y = 0, float margin = 0) => new()
    {
        AnchorMin = Vector2.Zero, AnchorMax = new(1, 0), Pivot = new(0.5f, 0), Position = new(0, y),
        SizeDelta = new(-2 * margin, height),
    };

    /// <summary>Places a rectangle at the left edge, vertically centred.</summary>
    public static RectNode Left(float x, float width, float height) => new()
    {
        Anchor = new(0, 0.5f), Pivot = new(0, 0.5f), Position = new(x, 0), SizeDelta = new(width, height),
    };

    /// <summary>Places a rectangle at the right edge, vertically centred.</summary>
    public static RectNode Right(float x, float width, float height) => new()
    {
        Anchor = new(1, 0.5f), Pivot = new(1, 0.5f), Position = new(-x, 0), SizeDelta = new(width, height),
    };

    /// <summary>A rectangle that isn't visible, for layouts that have no space for it.</summary>
    public static RectNode Hidden() => new() { Scale = Vector2.Zero };

    /// <summary>Fills the parent except for these margins.</summary>
    public static RectNode Inside(float left, float top, float right, float bottom)
    {
        var rect = RectNode.Fill();
        rect.SetOffsets(new(left, bottom), new(-right, -top));
        return rect;
    }
}
