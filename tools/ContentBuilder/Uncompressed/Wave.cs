/*
 * Builds a whole WAV file in memory: a header with sizes worked out beforehand, then the samples
 * of all channels in turn. It needs at least one channel, and none may be shorter than the first.
 */
namespace ContentBuilder;

/// <summary>Writes WAV: larger than Ogg Vorbis, but whoever plays it has it at once, and needs little memory for
/// that.</summary>
internal static class Wave
{
    /// <summary>
    /// What follows the size field, apart from the samples: 4 bytes for "WAVE", 24 for the format
    /// and 8 for the head of the data.
    /// </summary>
    private const int HeaderLength = 36;

    /// <summary>In 16 bits.</summary>
    public static byte[] File(params float[][] channels)
    {
        using MemoryStream file = new();
        using BinaryWriter writer = new(file);
        var frameLength = channels.Length * sizeof(short);
        // In bytes: one second of two channels is 44100 * 4 = 176400.
        var length = channels[0].Length * frameLength;
        writer.Write("RIFF"u8);
        writer.Write(HeaderLength + length);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)channels.Length);
        writer.Write(Track.Rate);
        writer.Write(Track.Rate * frameLength);
        writer.Write((short)frameLength);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(length);
        for (var i = 0; i < channels[0].Length; i++)
        {
            // A sample of 1 would become 32768, one more than fits, so it is held at 32767.
            foreach (var channel in channels)
                writer.Write((short)Math.Clamp(MathF.Round(channel[i] * 32768), short.MinValue, short.MaxValue));
        }

        return file.ToArray();
    }
}
