using SkiaSharp;

namespace Engine;

/// <summary>Files with pixels, which may come from anywhere.</summary>
internal static class PictureFile
{
    /// <summary>A small file can claim to hold a picture that would fill the memory.</summary>
    private const long MaxPixels = 50_000_000;

    public static SKImage Read(byte[] file)
    {
        using SKMemoryStream stream = new(file);
        using var codec = SKCodec.Create(stream, out var found);
        if (codec is null)
            throw new InvalidDataException($"Not a picture that can be read ({found}, {file.Length} bytes).");
        var info = codec.Info;
        if ((long)info.Width * info.Height > MaxPixels)
            throw new InvalidDataException($"A picture of {info.Width} × {info.Height} pixels is too large.");
        using SKBitmap bitmap = new(OffScreen.InfoOf(info.Width, info.Height));
        var result = codec.GetPixels(bitmap.Info, bitmap.GetPixels());
        if (result != SKCodecResult.Success)
            throw new InvalidDataException($"The picture is broken ({result}).");
        bitmap.SetImmutable();
        return SKImage.FromBitmap(bitmap);
    }

    /// <summary>The same picture in the order of bytes that the surface has, which is drawn fastest.</summary>
    public static SKImage ForDrawing(SKImage image)
    {
        using SKBitmap bitmap = new(OffScreen.InfoOf(image.Width, image.Height));
        image.ReadPixels(bitmap.Info, bitmap.GetPixels(), bitmap.RowBytes, 0, 0);
        bitmap.SetImmutable();
        return SKImage.FromBitmap(bitmap);
    }
}
