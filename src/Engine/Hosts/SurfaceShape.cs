namespace Engine;

/// <summary>The shape that a page needs.</summary>
public enum SurfaceShape
{
    /// <summary>The shape that the user gives the window.</summary>
    Any,
    Portrait,
    Landscape,
}

public static class SurfaceShapeExtension
{
    /// <summary>The largest size of this shape that fits into the given one. If that has the shape already, it
    /// stays.</summary>
    public static (int Width, int Height) ShrinkToShape(this SurfaceShape shape, int width, int height)
    {
        // The proportions of a phone.
        const float ratio = 412f / 892;
        return shape switch
        {
            SurfaceShape.Portrait when width >= height => ((int)(height * ratio), height),
            SurfaceShape.Landscape when height >= width => (width, (int)(width * ratio)),
            // Never square, since pages choose their layout by the longer side.
            _ when width == height => (width, height + 1),
            _ => (width, height),
        };
    }
}
