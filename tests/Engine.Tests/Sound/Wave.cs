/*
 * Builds WAV files in memory as test input, with samples stored as 32-bit floats behind a 44-byte
 * header. Ramp supplies samples whose value reveals their position.
 */
using System.Text;

namespace Engine.Tests;

/// <summary>Creates WAV files.</summary>
internal static class Wave
{
    public static byte[] File(float[] samples, int channels = 1, int rate = Mixer.Rate)
    {
        using MemoryStream stream = new();
        using BinaryWriter writer = new(stream, Encoding.ASCII);
        writer.Write("RIFF"u8);
        // Counts the bytes after this field: 36 of header plus 4 per sample, so 44 for two
        // samples.
        writer.Write(36 + samples.Length * 4);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)3);
        writer.Write((short)channels);
        writer.Write(rate);
        writer.Write(rate * channels * 4);
        writer.Write((short)(channels * 4));
        writer.Write((short)32);
        writer.Write("data"u8);
        writer.Write(samples.Length * 4);
        foreach (var sample in samples)
            writer.Write(sample);
        return stream.ToArray();
    }

    /// <summary>Returns samples that rise with their index.</summary>
    public static float[] Ramp(int count) => [.. Enumerable.Range(0, count).Select(i => (float)i / count)];
}
