namespace Engine;

public enum SurfaceShape
{
    /// <summary>As the user sizes the window.</summary>
    Any,
    Portrait,
    Landscape,
}

public static class SurfaceShapeExtension
{
    /// <summary>The largest size of this shape that fits; a window of the right shape is taken as it is.</summary>
    public static (int Width, int Height) Fit(this SurfaceShape shape, int width, int height)
    {
        const float ratio = 412f / 892;
        return shape switch
        {
            SurfaceShape.Portrait when width >= height => ((int)(height * ratio), height),
            SurfaceShape.Landscape when height >= width => (width, (int)(width * ratio)),
            // Never square: a page could not tell how it stands.
            _ when width == height => (width, height + 1),
            _ => (width, height),
        };
    }
}
