/*
 * Opens a recording below the packaged folder for each call and disposes it before returning.
 * Times in seconds become frame numbers at the file's own rate, and samples are not resampled to
 * Sound.Rate.
 */
namespace Support.Sounds;

/// <summary>Reads recordings that come with the application.</summary>
internal static class PackagedRecording
{
    /// <summary>Returns the length of a recording.</summary>
    public static double GetSeconds(string path)
    {
        using var sound = Open(path);
        return (double)sound.Frames / sound.Rate;
    }

    /// <summary>Reads the left channel between two times.</summary>
    public static float[] ReadLeftChannel(string path, double from, double seconds)
    {
        using var sound = Open(path);
        var start = (int)(from * sound.Rate);
        sound.Seek(start);
        // A request past the end is shortened to the frames left after the start. Each frame holds
        // one sample per channel, hence the factor.
        var samples = new float[Math.Min((int)(seconds * sound.Rate), sound.Frames - start) * sound.Channels];
        for (var at = 0; at < samples.Length;)
        {
            // One read may return less than asked, so reading goes on until the buffer is full.
            at += sound.Read(samples.AsSpan(at)) is > 0 and var count ? count
                : throw new InvalidDataException($"{path} ends too soon.");
        }

        return [.. Enumerable.Range(0, samples.Length / sound.Channels).Select(i => samples[i * sound.Channels])];
    }

    private static SoundFile Open(string path) => SoundFile.Open(File.OpenRead(Path.Combine(Folders.Packaged, path)));
}
