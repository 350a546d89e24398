namespace Engine;

/// <summary>Finds the window's size for pages that need another shape, and the user's own size for the pages after
/// them.</summary>
internal sealed class WindowOrientation
{
    private (int Width, int Height)? _userSize;
    private (int Width, int Height) _requestedSize;

    public bool IsRotated => _userSize is not null;

    /// <summary>Forgets the user's size, as when the window was maximised.</summary>
    public void Reset() => _userSize = null;

    /// <summary>Returns the size that the window should have for a page of this shape.</summary>
    /// <param name="width">The window's present width.</param>
    public (int Width, int Height) SizeFor(SurfaceShape shape, int width, int height, (int Width, int Height) maxSize)
    {
        // The user has resized it meanwhile, and wants it so.
        if ((width, height) != _requestedSize)
            _userSize = null;
        var isWide = width > height;
        if ((shape == SurfaceShape.Portrait && isWide) || (shape == SurfaceShape.Landscape && !isWide))
        {
            _userSize ??= (width, height);
            var scale = Math.Min(1, Math.Min((float)maxSize.Width / height, (float)maxSize.Height / width));
            return _requestedSize = ((int)(height * scale), (int)(width * scale));
        }

        if (shape != SurfaceShape.Any || _userSize is not { } before)
            return (width, height);
        _userSize = null;
        return before.Width > before.Height == isWide ? (width, height) : before;
    }
}
