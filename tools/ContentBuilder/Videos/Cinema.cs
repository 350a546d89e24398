using System.Globalization;
using System.Text;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// Makes files of what was filmed.
internal sealed class Cinema(Palette colours)
{
    private const int Scale = 2;
    private const int Quality = 62;

    public byte[] Video(Take take)
    {
        Dictionary<Picture, int> numbers = [];
        List<byte[]> pictures = [];
        List<int> order = [];
        using var surface = SKSurface.Create(new SKImageInfo(Scale * Picture.Width, Scale * Picture.Height));
        surface.Canvas.Scale(Scale);
        foreach (var picture in take.Pictures)
        {
            if (!numbers.TryGetValue(picture, out var number))
            {
                number = numbers[picture] = pictures.Count;
                pictures.Add(Draw(surface, picture, SKEncodedImageFormat.Webp));
            }

            order.Add(number);
        }

        return VideoWriter.File(
            pictures, order, Film.Pace, (Scale * Picture.Width, Scale * Picture.Height), Vorbis.File([take.Sound]));
    }

    /// One picture alone, as it stands.
    public byte[] Still(Picture picture)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Scale * Picture.Width, Scale * Picture.Height));
        surface.Canvas.Scale(Scale);
        return Draw(surface, picture, SKEncodedImageFormat.Png);
    }

    public static byte[] Subtitles(Take take) => Encoding.UTF8.GetBytes(string.Concat(take.Captions.Select(
        static (caption, i) => $"{i + 1}\n{Time(caption.Start)} --> {Time(caption.End)}\n{caption.Text}\n\n")));

    private static string Time(double second) =>
        TimeSpan.FromSeconds(second).ToString(@"hh\:mm\:ss\,fff", CultureInfo.InvariantCulture);

    private byte[] Draw(SKSurface surface, Picture picture, SKEncodedImageFormat format)
    {
        picture.Paint(new(surface.Canvas, colours));
        using var image = surface.Snapshot();
        using var file = image.Encode(format, Quality);
        return file.ToArray();
    }
}
