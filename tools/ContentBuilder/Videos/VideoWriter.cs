/*
 * Builds an AVI file in memory from the inside out, because a chunk states its length before its
 * content. The sound and the different pictures are laid down first, and their positions are
 * noted. The index then turns the order of pictures into entries that point to those positions,
 * and the headers are put in front when everything is wrapped in the outer chunk.
 */
using System.Text;

namespace ContentBuilder.Videos;

/// <summary>Writes AVI files with WebP pictures, and with an Ogg Vorbis file as the sound. Equal pictures are stored
/// once, and listed several times in the index.</summary>
internal static class VideoWriter
{
    private const short OggVorbis = 0x674F;
    private const int KeyFrame = 0x10;

    /// <summary>Writes a file.</summary>
    /// <param name="pictures">All different pictures.</param>
    /// <param name="order">The index of the picture to show, for each moment.</param>
    /// <param name="pace">The number of moments per second.</param>
    public static byte[] File(
        IReadOnlyList<byte[]> pictures, IReadOnlyList<int> order, int pace, (int Width, int Height) size, byte[] sound)
    {
        using MemoryStream movie = new();
        using BinaryWriter movieWriter = new(movie);
        movieWriter.Write("movi"u8);
        // Positions count from the "movi" mark, not from the start of the file, so the sound is at
        // 4.
        var soundAt = (int)movie.Position;
        Chunk(movieWriter, "01wb", sound);
        List<int> places = [];
        foreach (var picture in pictures)
        {
            // With 5 bytes of sound, the first picture is at 18: 4 for the mark, 8 for the chunk's
            // head, 5 for the sound and 1 to fill up.
            places.Add((int)movie.Position);
            Chunk(movieWriter, "00dc", picture);
        }

        // The order 0, 0, 1 gives three entries, of which the first two point to the same bytes.
        // Each number has to be a valid index into the pictures.
        var index = Bytes(writer =>
        {
            Entry(writer, "01wb", soundAt, sound.Length);
            foreach (var number in order)
                Entry(writer, "00dc", places[number], pictures[number].Length);
        });
        return Bytes(file => Chunk(file, "RIFF", Bytes(writer =>
        {
            writer.Write("AVI "u8);
            Chunk(writer, "LIST", Header(order.Count, pace, size));
            Chunk(writer, "LIST", movie.ToArray());
            Chunk(writer, "idx1", index);
        })));
    }

    private static byte[] Header(int count, int pace, (int Width, int Height) size) => Bytes(writer =>
    {
        writer.Write("hdrl"u8);
        // The first number is the microseconds per picture, rounded down: a pace of 30 gives
        // 33333. A pace of 0 throws. In this header, 0x10 says that the file has an index.
        Chunk(writer, "avih", Numbers(
            1_000_000 / pace, 0, 0, KeyFrame, count, 0, 2, 0, size.Width, size.Height, 0, 0, 0, 0));
        // Two 16-bit fields share one number here: 1 plane in the lower half, 24 bits per pixel in
        // the upper.
        Chunk(writer, "LIST", Stream("vidsWEBP", 1, pace, count,
            Numbers(40, size.Width, size.Height, 1 | 24 << 16, 0x50424557, size.Width * size.Height * 3, 0, 0, 0, 0)));
        Chunk(writer, "LIST", Stream("auds\0\0\0\0", 1, Track.Rate, 1, Bytes(static format =>
        {
            format.Write(OggVorbis);
            format.Write((short)1);
            format.Write(Track.Rate);
            format.Write(0);
            format.Write(0);
        })));
    });

    private static byte[] Stream(string kind, int scale, int rate, int length, byte[] format) => Bytes(writer =>
    {
        writer.Write("strl"u8);
        // The kind has to be exactly eight ASCII characters, four for the type and four for the
        // handler, or all later fields shift.
        Chunk(writer, "strh",
            [.. Encoding.ASCII.GetBytes(kind), .. Numbers(0, 0, 0, scale, rate, 0, length, 0, -1, 0, 0, 0)]);
        Chunk(writer, "strf", format);
    });

    private static void Entry(BinaryWriter writer, string mark, int place, int length)
    {
        writer.Write(Encoding.ASCII.GetBytes(mark));
        writer.Write(KeyFrame);
        writer.Write(place);
        writer.Write(length);
    }

    private static byte[] Numbers(params int[] numbers) => Bytes(writer => Array.ForEach(numbers, writer.Write));

    private static void Chunk(BinaryWriter writer, string name, byte[] content)
    {
        writer.Write(Encoding.ASCII.GetBytes(name));
        writer.Write(content.Length);
        writer.Write(content);
        // Chunks start at even positions. The extra byte isn't part of the stated length, but it
        // does move whatever follows.
        if (content.Length % 2 == 1)
            writer.Write((byte)0);
    }

    private static byte[] Bytes(Action<BinaryWriter> write)
    {
        using MemoryStream stream = new();
        using BinaryWriter writer = new(stream);
        write(writer);
        return stream.ToArray();
    }
}
