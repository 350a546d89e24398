namespace Engine;

/// <summary>Chooses the window's size when a page needs another orientation. Remembers the size that the user had given
/// the window, and returns to it with the next page that needs none.</summary>
internal sealed class WindowOrientation
{
    private (int Width, int Height)? _userSize;
    private (int Width, int Height) _requestedSize;

    /// <summary>Whether the window has another orientation than the user has given it.</summary>
    public bool IsRotated => _userSize is not null;

    /// <summary>Forgets the user's size, as when the window was maximised.</summary>
    public void Reset() => _userSize = null;

    /// <summary>Returns the position at which a window with a new size keeps its middle, as far as the screen has room.
    /// A window that is larger than the screen begins at the screen's edge. Called for each axis.</summary>
    public static int KeepMiddle(int position, int size, int newSize, int screenPosition, int screenSize) => Math.Max(
        screenPosition, Math.Min(position + (size - newSize) / 2, screenPosition + screenSize - newSize));

    /// <summary>Called when a page is shown that needs this orientation. Returns the size that the window should
    /// get.</summary>
    /// <param name="width">The window's current width.</param>
    /// <param name="height">The window's current height.</param>
    public (int Width, int Height) ChangeOrientation(
        SurfaceOrientation orientation, int width, int height, (int Width, int Height) maxSize)
    {
        // The user has resized the window meanwhile, so it keeps its size.
        if ((width, height) != _requestedSize)
            _userSize = null;
        var isWide = width > height;
        if ((orientation == SurfaceOrientation.Portrait && isWide)
            || (orientation == SurfaceOrientation.Landscape && !isWide))
        {
            _userSize ??= (width, height);
            var scale = Math.Min(1, Math.Min((float)maxSize.Width / height, (float)maxSize.Height / width));
            return _requestedSize = ((int)(height * scale), (int)(width * scale));
        }

        if (orientation != SurfaceOrientation.Any || _userSize is not { } userSize)
            return (width, height);
        _userSize = null;
        return userSize.Width > userSize.Height == isWide ? (width, height) : userSize;
    }
}
