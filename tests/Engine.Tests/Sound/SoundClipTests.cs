/*
 * Checks that a SoundClip treats its samples as a ring and that its decoder answers damaged files
 * with InvalidDataException. Neither test needs a stage.
 */
namespace Engine.Tests;

public sealed class SoundClipTests
{
    [Fact]
    public void ReadingAndWritingWrapAround()
    {
        SoundClip clip = new([0, 1, 2, 3, 4, 5], channels: 2, rate: 3);
        var read = new float[8];
        clip.Read(read, 2);
        Assert.Equal([4, 5, 0, 1, 2, 3, 4, 5], read);
        // Frame 5 wraps to frame 2 of 3, so 8 and 9 land at the end and 6 and 7 in frame 0.
        clip.Write([8, 9, 6, 7], 5);
        clip.Read(read, 0);
        Assert.Equal([6, 7, 2, 3, 8, 9, 6, 7], read);
        Assert.Equal((3, 1.0), (clip.Frames, clip.Duration));
    }

    [Fact]
    public void RejectsDamagedFiles()
    {
        var wave = Wave.File([0.5f, -0.5f]);
        var strange = (byte[])wave.Clone();
        // Byte 20 holds the format code, which Wave.File sets to 3.
        strange[20] = 85;
        Assert.Equal(0.5f, SoundClip.Decode(wave).Samples[0]);
        // The slices end inside the format description and right after the header, where no
        // samples follow.
        foreach (var file in new[]
                 {
                     [], [1, 2, 3], wave[..30], wave[..44], strange, [.. "OggS"u8, .. new byte[100]], [.. "OggS"u8],
                 })
        {
            Assert.Throws<InvalidDataException>(() => SoundClip.Decode(file));
        }
    }
}
