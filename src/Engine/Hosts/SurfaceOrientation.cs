namespace Engine;

/// <summary>The orientation that a page needs.</summary>
public enum SurfaceOrientation
{
    /// <summary>The one that the user has given the window.</summary>
    Any,
    Portrait,
    Landscape,
}

public static class SurfaceOrientationExtension
{
    /// <summary>Returns the largest size of this orientation that fits into the given size. If that has the orientation
    /// already, it stays.</summary>
    public static (int Width, int Height) FitInto(this SurfaceOrientation orientation, int width, int height)
    {
        // The proportions of a phone.
        const float ratio = 412f / 892;
        return orientation switch
        {
            SurfaceOrientation.Portrait when width >= height => ((int)(height * ratio), height),
            SurfaceOrientation.Landscape when height >= width => (width, (int)(width * ratio)),
            // Never square, since pages choose their layout by the longer side.
            _ when width == height => (width, height + 1),
            _ => (width, height),
        };
    }
}
