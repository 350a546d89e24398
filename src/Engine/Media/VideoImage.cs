using SkiaSharp;

namespace Engine;

/// <summary>Shows the pictures of a media player, as large as they fit without being stretched.</summary>
public sealed class VideoImage : Graphic
{
    private Texture? _picture;

    /// <summary>Where the picture lies if it is narrower than its rectangle: 0 is left, 0.5 the middle, 1
    /// right.</summary>
    public float AlignX { get; set => SetAndInvalidate(ref field, value); } = 0.5f;

    /// <summary>The width on the left that the picture leaves free.</summary>
    public float LeftMargin { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>The current picture. Setting it destroys the one before.</summary>
    internal Texture? Picture
    {
        get => _picture;
        set
        {
            _picture?.Destroy();
            _picture = value;
            Invalidate();
        }
    }

    protected internal override void Draw(in DrawArea area)
    {
        if (_picture is null)
            return;
        var width = area.Width - LeftMargin;
        var size = new Vector2(_picture.Width, _picture.Height);
        size *= Math.Min(width / size.X, area.Height / size.Y);
        var target = SKRect.Create(
            LeftMargin + (width - size.X) * AlignX, (area.Height - size.Y) / 2, size.X, size.Y);
        area.Draw(_picture, new(0, 0, _picture.Width, _picture.Height), target, Colour);
    }

    protected internal override void DestroyStep() => Picture = null;
}
