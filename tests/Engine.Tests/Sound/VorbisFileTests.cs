/*
 * Checks that an encoded Vorbis file decodes to the right samples, that seeking lands on the exact
 * frame and that damage is noticed. The glide is the left channel and the claps are the right one.
 * A first pass through the whole file is compared with the glide and then serves as the reference
 * for reads after seeks.
 */
namespace Engine.Tests;

public sealed class VorbisFileTests
{
    /// <summary>
    /// The odd 123 frames keep the end off a whole second.
    /// </summary>
    private const int Length = 20 * Mixer.Rate + 123;

    /// <summary>A tone with a rising pitch, so that each position sounds different.</summary>
    private static readonly float[] Glide =
        [.. Enumerable.Range(0, Length).Select(i => 0.5f * (float)Math.Sin(i * (0.02 + i * 1e-7)))];

    /// <summary>Claps, which are encoded in short blocks.</summary>
    private static readonly float[] Claps =
        [.. Enumerable.Range(0, Length).Select(i => i % 7000 < 200 ? i * 7919 % 1000 / 1000f - 0.5f : 0)];

    private static readonly byte[] Encoded = Vorbis.File([Glide, Claps]);

    [Fact]
    public void SeeksToTheExactFrame()
    {
        using var whole = SoundFile.Open(new MemoryStream(Encoded));
        Assert.Equal((Length, 2, Mixer.Rate), (whole.Frames, whole.Channels, whole.Rate));
        var all = ReadAll(whole, 2 * Length);
        Assert.Equal(2 * Length, all.Length);
        // The encoding is lossy, so the tolerance is wide, and 2000 frames at either end are left
        // out.
        for (var i = 2000; i < Length - 2000; i++)
        {
            if (Math.Abs(all[2 * i] - Glide[i]) > 0.08)
                Assert.Fail($"Sample {i} is {all[2 * i]}, not {Glide[i]}.");
        }

        using var file = SoundFile.Open(new MemoryStream(Encoded));
        Random random = new(7);
        var anywhere = Enumerable.Range(0, 100).Select(_ => random.Next(Length));
        // Includes both ends, short distances from them and a jump back from the end. At Length
        // nothing is left to read, so the expected part is empty.
        foreach (var place in (int[])[0, 1, 500, Length - 3000, Length - 100, 0, Length, 4410, .. anywhere])
        {
            file.Seek(place);
            var count = Math.Min(4000, Length - place);
            var part = ReadAll(file, 2 * count);
            Assert.Equal(2 * count, part.Length);
            for (var i = 0; i < part.Length; i++)
            {
                // Both sides come from the same decoder, so they must agree far more closely than
                // with the source.
                if (Math.Abs(all[2 * place + i] - part[i]) > 1e-4)
                    Assert.Fail($"After a seek to {place}, sample {i} differs: {part[i]}, not {all[2 * place + i]}.");
            }
        }
    }

    [Fact]
    public void RejectsTruncatedOrChangedFiles()
    {
        Assert.Throws<InvalidDataException>(() => SoundClip.Decode(Encoded[..^100]));
        var changed = Encoded.ToArray();
        // Flips a single bit, which the checksum of its Ogg page gives away.
        changed[changed.Length / 2] ^= 4;
        Assert.Throws<InvalidDataException>(() => SoundClip.Decode(changed));
    }

    /// <summary>
    /// Read may return fewer samples than asked for, so this repeats until the buffer is full or
    /// Read returns 0, and cuts off the unused rest.
    /// </summary>
    private static float[] ReadAll(SoundFile file, int most)
    {
        var samples = new float[most];
        var filled = 0;
        while (filled < most && file.Read(samples.AsSpan(filled)) is > 0 and var count)
            filled += count;
        return samples[..filled];
    }
}
