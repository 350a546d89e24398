namespace Engine;

/// <summary>Turns a window for pages that need another shape, and back to how the user had it for the others.</summary>
internal sealed class WindowOrientation
{
    private (int Width, int Height)? _before;
    private (int Width, int Height) _given;

    public bool IsTurned => _before is not null;

    /// <summary>The window has become what the user wants, whatever it was before.</summary>
    public void Forget() => _before = null;

    /// <summary>The size to give a window that has this one, where there is so much room.</summary>
    public (int Width, int Height) SizeFor(SurfaceShape shape, int width, int height, (int Width, int Height) room)
    {
        // Whoever has sized it meanwhile wants it so.
        if ((width, height) != _given)
            _before = null;
        var isWide = width > height;
        if (shape == SurfaceShape.Portrait && isWide || shape == SurfaceShape.Landscape && !isWide)
        {
            _before ??= (width, height);
            var scale = Math.Min(1, Math.Min((float)room.Width / height, (float)room.Height / width));
            return _given = ((int)(height * scale), (int)(width * scale));
        }

        if (shape != SurfaceShape.Any || _before is not { } before)
            return (width, height);
        _before = null;
        return before.Width > before.Height == isWide ? (width, height) : before;
    }
}
