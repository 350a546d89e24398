namespace Engine;

/// <summary>Turns a window for pages that need another shape, and back to how the user had it for the others.</summary>
internal sealed class WindowOrientation
{
    private (int Width, int Height)? _userSize;
    private (int Width, int Height) _requestedSize;

    public bool IsRotated => _userSize is not null;

    /// <summary>The window has become what the user wants, whatever it was before.</summary>
    public void Reset() => _userSize = null;

    /// <summary>The size to give a window that has this one, where there is so much room.</summary>
    public (int Width, int Height) SizeFor(SurfaceShape shape, int width, int height, (int Width, int Height) room)
    {
        // Whoever has sized it meanwhile wants it so.
        if ((width, height) != _requestedSize)
            _userSize = null;
        var isWide = width > height;
        if (shape == SurfaceShape.Portrait && isWide || shape == SurfaceShape.Landscape && !isWide)
        {
            _userSize ??= (width, height);
            var scale = Math.Min(1, Math.Min((float)room.Width / height, (float)room.Height / width));
            return _requestedSize = ((int)(height * scale), (int)(width * scale));
        }

        if (shape != SurfaceShape.Any || _userSize is not { } before)
            return (width, height);
        _userSize = null;
        return before.Width > before.Height == isWide ? (width, height) : before;
    }
}
