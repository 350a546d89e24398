using SkiaSharp;

namespace Engine;

/// <summary>Decodes picture files, which can come from untrusted sources.</summary>
internal static class PictureDecoder
{
    /// <summary>The largest accepted picture, since a small file can claim a size that would fill the memory.</summary>
    private const long MaxPixels = 50_000_000;

    public static SKImage Decode(byte[] file)
    {
        using SKMemoryStream stream = new(file);
        using var codec = SKCodec.Create(stream, out var openResult);
        if (codec is null)
            throw new InvalidDataException($"Not a picture that can be read ({openResult}, {file.Length} bytes).");
        var info = codec.Info;
        if ((long)info.Width * info.Height > MaxPixels)
            throw new InvalidDataException($"A picture of {info.Width} × {info.Height} pixels is too large.");
        using SKBitmap bitmap = new(OffScreenSurface.CreateInfo(info.Width, info.Height));
        var result = codec.GetPixels(bitmap.Info, bitmap.GetPixels());
        if (result != SKCodecResult.Success)
            throw new InvalidDataException($"The picture is broken ({result}).");
        bitmap.SetImmutable();
        return SKImage.FromBitmap(bitmap);
    }

    /// <summary>Converts a picture to the surface's pixel format, which is drawn fastest.</summary>
    public static SKImage ToSurfaceFormat(SKImage image)
    {
        using SKBitmap bitmap = new(OffScreenSurface.CreateInfo(image.Width, image.Height));
        image.ReadPixels(bitmap.Info, bitmap.GetPixels(), bitmap.RowBytes, 0, 0);
        bitmap.SetImmutable();
        return SKImage.FromBitmap(bitmap);
    }
}
