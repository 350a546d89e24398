/*
 * Builds an AVI file in memory from the inside out, since each RIFF chunk states its length before
 * its content. Create interleaves pictures and sound, describes both streams in headers, and wraps
 * everything in one RIFF chunk. Chunk writes a name, a length and the content; List is a chunk
 * whose content starts with its kind.
 */
using System.Text;

namespace Support;

/// <summary>Creates small AVI files.</summary>
internal static class AviFile
{
    /// <summary>Returns a film of JPEG pictures, with mono sound of 16 bits that lasts as long.</summary>
    public static byte[] Create(byte[][] jpegs, int framesPerSecond, short[] samples)
    {
        using MemoryStream movie = new();
        // The division drops a remainder: 1005 samples for 10 pictures give 100 each, and the last
        // 5 are left out. Without pictures it throws.
        var samplesPerPicture = samples.Length / jpegs.Length;
        for (var i = 0; i < jpegs.Length; i++)
        {
            Chunk(movie, "00dc", jpegs[i]);
            Chunk(movie, "01wb", Bytes(w => Array.ForEach(samples[(i * samplesPerPicture)..((i + 1) * samplesPerPicture)], w.Write)));
        }

        var pictures = Bytes(w =>
        {
            w.Write("vidsMJPG"u8);
            w.Write(new byte[12]);
            // The rate is a fraction, here framesPerSecond over 1. The zeros around it keep the
            // fields in place and fill the header to 56 bytes, as in the sound's header below.
            w.Write(1);
            w.Write(framesPerSecond);
            w.Write(new byte[28]);
        });
        var sound = Bytes(w =>
        {
            // PCM with one channel. The sample rate, the bytes per second, 2 bytes per sample and
            // 16 bits follow.
            w.Write([1, 0, 1, 0]);
            w.Write(Mixer.Rate);
            w.Write(2 * Mixer.Rate);
            w.Write([2, 0, 16, 0]);
        });
        using MemoryStream header = new();
        List(header, "strl", s => Chunk(Chunk(s, "strh", pictures), "strf", new byte[40]));
        List(header, "strl", s => Chunk(Chunk(s, "strh", [.. "auds"u8, .. new byte[52]]), "strf", sound));
        using MemoryStream file = new();
        Chunk(file, "RIFF", Bytes(w =>
        {
            w.Write("AVI "u8);
            using MemoryStream lists = new();
            List(lists, "hdrl", s => s.Write(header.ToArray()));
            List(lists, "movi", s => s.Write(movie.ToArray()));
            w.Write(lists.ToArray());
        }));
        return file.ToArray();
    }

    private static void List(Stream stream, string kind, Action<Stream> fill)
    {
        using MemoryStream content = new();
        content.Write(Encoding.ASCII.GetBytes(kind));
        fill(content);
        Chunk(stream, "LIST", content.ToArray());
    }

    /// <summary>
    /// Returns the stream, so that calls can be nested to write one chunk after another.
    /// </summary>
    private static Stream Chunk(Stream stream, string name, byte[] content)
    {
        stream.Write(Encoding.ASCII.GetBytes(name));
        stream.Write(BitConverter.GetBytes(content.Length));
        stream.Write(content);
        // Chunks start at even offsets. The padding is not counted in the length.
        if (content.Length % 2 == 1)
            stream.WriteByte(0);
        return stream;
    }

    private static byte[] Bytes(Action<BinaryWriter> write)
    {
        using MemoryStream stream = new();
        using BinaryWriter writer = new(stream);
        write(writer);
        return stream.ToArray();
    }
}
