namespace Support.Sounds;

/// <summary>Reads packaged recordings.</summary>
internal static class Recorded
{
    /// <summary>Returns the length of a recording in seconds.</summary>
    public static double Seconds(string path)
    {
        using var sound = Open(path);
        return (double)sound.Frames / sound.Rate;
    }

    /// <summary>Returns a part of the left channel. Both times are in seconds.</summary>
    public static float[] Left(string path, double from, double seconds)
    {
        using var sound = Open(path);
        var start = (int)(from * sound.Rate);
        sound.Seek(start);
        var samples = new float[Math.Min((int)(seconds * sound.Rate), sound.Frames - start) * sound.Channels];
        for (var at = 0; at < samples.Length;)
        {
            at += sound.Read(samples.AsSpan(at)) is > 0 and var count ? count
                : throw new InvalidDataException($"{path} ends too soon.");
        }

        return [.. Enumerable.Range(0, samples.Length / sound.Channels).Select(i => samples[i * sound.Channels])];
    }

    private static SoundFile Open(string path) => SoundFile.Open(File.OpenRead(Path.Combine(Folders.Packaged, path)));
}
