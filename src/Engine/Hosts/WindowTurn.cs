namespace Engine;

/// <summary>Turns a window for pages that need another shape, and back to how the user had it for the others.</summary>
internal sealed class WindowTurn
{
    private (int Width, int Height)? _before;

    /// <summary>The size to give a window that has this one.</summary>
    public (int Width, int Height) SizeFor(SurfaceShape shape, int width, int height)
    {
        var isWide = width > height;
        if (shape == SurfaceShape.Portrait && isWide || shape == SurfaceShape.Landscape && !isWide)
        {
            _before ??= (width, height);
            return (height, width);
        }

        if (shape != SurfaceShape.Any || _before is not { } before)
            return (width, height);
        _before = null;
        return before.Width > before.Height == isWide ? (width, height) : before;
    }
}
