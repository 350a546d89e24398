using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>The area that the application draws on, in pixels of the display.</summary>
public sealed unsafe class Surface : IDisposable
{
    private SKSurface _skiaSurface;

    /// <summary>The pixels. The memory is reused while a window is resized, since the first write to new memory takes
    /// longer than most drawing.</summary>
    private void* _pixels;
    private long _capacity;
    private Colour _background = Colour.White;

    public Surface(int width, int height, float density = 1)
    {
        Width = width;
        Height = height;
        Density = density;
        _skiaSurface = CreateSkiaSurface();
    }

    public int Width { get; private set; }
    public int Height { get; private set; }
    public Vector2 Size => new(Width, Height);

    /// <summary>Display pixels per logical pixel.</summary>
    public float Density { get; private set; }

    /// <summary>The insets for notches, round corners and system bars, in display pixels.</summary>
    public Padding SafeAreaInsets { get; set; }

    /// <summary>The height that an on-screen keyboard covers, in display pixels, if the system reports it.</summary>
    public int KeyboardHeight { get; set; }

    /// <summary>The colour where nothing is drawn.</summary>
    public Colour Background
    {
        get => _background;
        set
        {
            _background = value;
            if (Stage.Current?.Surface == this)
                Stage.Running.Renderer.InvalidateAll();
        }
    }

    public SKSurface SkiaSurface => _skiaSurface;

    public void Resize(int width, int height, float density)
    {
        Width = width;
        Height = height;
        Density = density;
        _skiaSurface.Dispose();
        _skiaSurface = CreateSkiaSurface();
    }

    /// <summary>Returns the current picture. At the end of a frame it is the one that the frame has drawn.</summary>
    public Texture Capture() => new(_skiaSurface.Snapshot()) { Name = "Surface" };

    /// <summary>Returns the current picture as a PNG file.</summary>
    public byte[] ToPng()
    {
        using var image = _skiaSurface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    public void Dispose()
    {
        _skiaSurface.Dispose();
        NativeMemory.Free(_pixels);
        _pixels = null;
    }

    private SKSurface CreateSkiaSurface()
    {
        var info = OffScreenSurface.CreateInfo(Width, Height);
        if (info.BytesSize64 > _capacity || 4 * info.BytesSize64 < _capacity)
        {
            NativeMemory.Free(_pixels);
            // Allocates for twice the size. The system only provides memory that is written to.
            _capacity = 2 * info.BytesSize64;
            _pixels = NativeMemory.AllocZeroed((nuint)_capacity);
        }

        return SKSurface.Create(info, (nint)_pixels, info.RowBytes);
    }
}
