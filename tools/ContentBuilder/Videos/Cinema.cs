/*
 * Turns a filmed take into bytes: a video, a JPEG sheet of sample pictures, or numbered subtitles.
 * On both image paths the pictures paint themselves onto a Skia canvas with the same palette, and
 * the video encodes equal pictures once and refers to them by number. The subtitles need just the
 * captions, so the sound isn't rendered for them; that happens when Video reads it.
 */
using System.Globalization;
using System.Text;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// <summary>Writes the files of a video.</summary>
internal sealed class Cinema(Palette colours)
{
    private const int Scale = 2;
    private const int Quality = 62;

    public byte[] Video(Take take)
    {
        Dictionary<Picture, int> numbers = [];
        List<byte[]> pictures = [];
        List<int> order = [];
        // One surface serves all pictures and isn't cleared in between, so Paint must cover what
        // the picture before it left.
        using var surface = SKSurface.Create(new SKImageInfo(Scale * Picture.Width, Scale * Picture.Height));
        surface.Canvas.Scale(Scale);
        foreach (var picture in take.Pictures)
        {
            // Pictures are records and compare by value, so a still scene costs one image: A, A,
            // B, A gives two images and the order 0, 0, 1, 0.
            if (!numbers.TryGetValue(picture, out var number))
            {
                number = numbers[picture] = pictures.Count;
                pictures.Add(Draw(surface, picture));
            }

            order.Add(number);
        }

        return VideoWriter.File(
            pictures, order, Film.Pace, (Scale * Picture.Width, Scale * Picture.Height), Vorbis.File([take.Sound]));
    }

    /// <summary>Draws four pictures of each line side by side, for the author of the script.</summary>
    public byte[] Overview(Take take)
    {
        double[] parts = [0.15, 0.4, 0.65, 0.9];
        using var surface = SKSurface.Create(
            new SKImageInfo(parts.Length * Picture.Width, take.Captions.Count * Picture.Height));
        foreach (var (row, (start, end, _)) in take.Captions.Index())
        {
            foreach (var (column, part) in parts.Index())
            {
                surface.Canvas.Save();
                surface.Canvas.Translate(column * Picture.Width, row * Picture.Height);
                surface.Canvas.ClipRect(SKRect.Create(Picture.Width - 4, Picture.Height - 4));
                // Seconds become an index: for a caption from 0 to 3.3 s, the part 0.9 is at 2.97
                // s, times 25 is 74.25, which is cut to picture 74.
                take.Pictures[(int)((start + part * (end - start)) * Film.Pace)].Paint(new(surface.Canvas, colours));
                surface.Canvas.Restore();
            }
        }

        using var image = surface.Snapshot();
        using var file = image.Encode(SKEncodedImageFormat.Jpeg, 85);
        return file.ToArray();
    }

    public static byte[] Subtitles(Take take) => Encoding.UTF8.GetBytes(string.Concat(take.Captions.Select(
        static (caption, i) => $"{i + 1}\n{Time(caption.Start)} --> {Time(caption.End)}\n{caption.Text}\n\n")));

    /// <summary>
    /// Puts a comma before the milliseconds, as subtitle files need it: 3.52 s becomes
    /// 00:00:03,520.
    /// </summary>
    private static string Time(double second) =>
        TimeSpan.FromSeconds(second).ToString(@"hh\:mm\:ss\,fff", CultureInfo.InvariantCulture);

    private byte[] Draw(SKSurface surface, Picture picture)
    {
        picture.Paint(new(surface.Canvas, colours));
        using var image = surface.Snapshot();
        using var file = image.Encode(SKEncodedImageFormat.Webp, Quality);
        return file.ToArray();
    }
}
