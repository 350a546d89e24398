using SkiaSharp;

namespace Engine;

/// The area that the application draws on, in pixels of the display.
public sealed class Surface : IDisposable
{
    private SKSurface _picture;
    private Colour _background = Colour.White;

    public Surface(int width, int height, float density = 1)
    {
        (Width, Height, Density) = (width, height, density);
        _picture = OffScreen.Create(width, height);
    }

    public int Width { get; private set; }
    public int Height { get; private set; }
    public Vector2 Size => new(Width, Height);

    /// Display pixels for each logical pixel.
    public float Density { get; private set; }

    /// What a notch, round corners or bars of the system cover along the edges, in pixels of the display.
    public Padding Covered { get; set; }

    /// How much of it a keyboard on the screen covers from below, in pixels of the display, where a system tells.
    public int KeyboardHeight { get; set; }

    /// What is seen where nothing is drawn.
    public Colour Background
    {
        get => _background;
        set
        {
            _background = value;
            if (Stage.Current?.Surface == this)
                Stage.Running.Painter.MarkAll();
        }
    }

    public SKSurface Picture => _picture;

    public void Resize(int width, int height, float density)
    {
        (Width, Height, Density) = (width, height, density);
        _picture.Dispose();
        _picture = OffScreen.Create(width, height);
    }

    /// The present picture. At the end of a frame it is the one that the frame has drawn.
    public Texture Capture() => new(_picture.Snapshot()) { Name = "Surface" };

    /// The present picture, as a PNG file.
    public byte[] ToPng()
    {
        using var image = _picture.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    public void Dispose() => _picture.Dispose();
}
