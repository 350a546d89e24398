using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Pixels for graphics, in rows from bottom to top. Each further mip level is half as large as the one
/// before.</summary>
public sealed class Texture : SharedStyle
{
    private readonly SKImage?[] _levels;
    private bool _isReadable = true;

    /// <summary>Creates a transparent texture.</summary>
    public Texture(int width, int height, int levels = 1)
    {
        Contract.Precondition(width > 0 && height > 0 && levels > 0, "A texture has pixels.");
        Width = width;
        Height = height;
        _levels = new SKImage?[levels];
    }

    internal Texture(SKImage image) : this(image.Width, image.Height) => _levels[0] = image;

    public string Name { get; set; } = "";

    /// <summary>Whether the texture was downloaded. Then the caller that requested it has to destroy it.</summary>
    public bool IsDownloaded { get; set; }

    public int Width { get; }

    public int Height { get; }

    public int Levels => _levels.Length;

    /// <summary>Whether pixels are interpolated when the texture is scaled.</summary>
    public bool IsSmooth { get; init; } = true;

    /// <summary>How the texture is continued beyond its edges.</summary>
    public TextureWrap Wrap { get; init; }

    /// <summary>Whether the pixels can be read.</summary>
    public bool IsReadable => _isReadable && Exists;

    /// <summary>False after the texture was destroyed. Graphics that still use it then draw nothing.</summary>
    public bool Exists { get; private set; } = true;

    /// <summary>Decodes a PNG or JPEG file. Can be called from any thread.</summary>
    public static Texture Decode(byte[] file) => new(PictureDecoder.Decode(file));

    /// <summary>Decodes a PNG or JPEG file on another thread.</summary>
    public static Task<Texture> DecodeAsync(byte[] file) => Task.Run(() => Decode(file));

    public Colour32[] GetPixels(int level = 0)
    {
        if (!IsReadable)
            throw new InvalidOperationException($"The texture \"{Name}\" is not readable.");
        var info = GetInfo(level);
        var pixels = new Colour32[info.Width * info.Height];
        if (_levels[level] is not { } image)
            return pixels;
        var handle = GCHandle.Alloc(pixels, GCHandleType.Pinned);
        try
        {
            image.ReadPixels(info, handle.AddrOfPinnedObject(), info.RowBytes, 0, 0);
        }
        finally
        {
            handle.Free();
        }

        FlipRows(pixels, info.Width);
        return pixels;
    }

    public void SetPixels(ReadOnlySpan<Colour32> pixels, int level = 0)
    {
        var info = GetInfo(level);
        Contract.Precondition(Exists, "The texture is destroyed.");
        Contract.Precondition(pixels.Length == info.Width * info.Height, "The texture has another number of pixels.");
        var rows = pixels.ToArray();
        FlipRows(rows, info.Width);
        using var straight = SKImage.FromPixelCopy(info, MemoryMarshal.AsBytes(rows.AsSpan()), info.RowBytes);
        _levels[level]?.Dispose();
        _levels[level] = PictureDecoder.ToSurfaceFormat(straight);
        IncrementVersion();
    }

    /// <summary>Makes <see cref="GetPixels"/> throw from now on. The texture can still be drawn.</summary>
    public void Seal() => _isReadable = false;

    public void Destroy()
    {
        if (!Exists)
            return;
        Exists = false;
        for (var i = 0; i < _levels.Length; i++)
        {
            _levels[i]?.Dispose();
            _levels[i] = null;
        }

        IncrementVersion();
    }

    public byte[] ToPng()
    {
        if (_levels[0] is not { } image)
            throw new InvalidOperationException($"The texture \"{Name}\" has no pixels.");
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    /// <summary>How pixels are interpolated. It uses the nearest mip level, since a blend of two would take the
    /// processor twenty times as long.</summary>
    public SKSamplingOptions Sampling => IsSmooth
        ? new(SKFilterMode.Linear, SKMipmapMode.Nearest)
        : new(SKFilterMode.Nearest);

    /// <summary>Creates a shader from a mip level, which is continued beyond its edges.</summary>
    public SKShader ToShader(SKImage level, SKMatrix matrix)
    {
        var mode = Wrap switch
        {
            TextureWrap.Repeat => SKShaderTileMode.Repeat,
            TextureWrap.Mirror => SKShaderTileMode.Mirror,
            _ => SKShaderTileMode.Clamp,
        };
        return level.ToShader(mode, mode, Sampling, matrix);
    }

    /// <summary>Returns a mip level, or the last one if there are fewer. Null if it has no pixels.</summary>
    public SKImage? GetImage(int level) => _levels[Math.Clamp(level, 0, _levels.Length - 1)];

    private SKImageInfo GetInfo(int level) =>
        new(Math.Max(1, Width >> level), Math.Max(1, Height >> level), SKColorType.Rgba8888, SKAlphaType.Unpremul);

    private static void FlipRows(Colour32[] pixels, int width)
    {
        var spare = new Colour32[width];
        for (int low = 0, high = pixels.Length - width; low < high; low += width, high -= width)
        {
            Array.Copy(pixels, low, spare, 0, width);
            Array.Copy(pixels, high, pixels, low, width);
            Array.Copy(spare, 0, pixels, high, width);
        }
    }
}
