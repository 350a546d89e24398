/*
 * Counts how often the tuner reports a string as tuned when it hears noise or a recording. Both
 * entry points pass samples to TimesInTune, which plays them five times through one listener: once
 * with automatic selection and once for each string.
 */
using Support.Sounds;

namespace Figures;

/// <summary>Measures how often background sounds tune a string.</summary>
internal static class OtherSounds
{
    private const int Seeds = 6;

    public static void Print()
    {
        Console.WriteLine("\nNo string at all                times in tune, any string or one that is meant");
        using Listener listener = new(69, 64, 60, 67);
        foreach (var (name, make) in PitchlessSounds.Sounds)
        {
            // The fixed seeds 1 to 6 repeat the same sounds in each run, so a sound can score at
            // most 6 * 5 = 30.
            var count = Enumerable.Range(1, Seeds).Sum(seed => TimesInTune(listener, make(seed)));
            Console.WriteLine($"{name,-28} {count,6} of {5 * Seeds}");
        }
    }

    /// <summary>Measures a recording with the microphone's sample rate.</summary>
    public static void PrintFile(string path)
    {
        var clip = SoundClip.Decode(File.ReadAllBytes(path));
        var samples = new float[clip.Frames * clip.Channels];
        clip.Read(samples, 0);
        // Samples of the channels alternate, so this keeps the first channel: indices 0, 2, 4 for
        // stereo.
        float[] sound = [.. samples.Where((_, i) => i % clip.Channels == 0)];
        using Listener listener = new(69, 64, 60, 67);
        Console.WriteLine($"{Path.GetFileName(path),-28} {TimesInTune(listener, sound),6} of 5");
    }

    private static int TimesInTune(Listener listener, float[] sound)
    {
        var count = 0;
        foreach (var meant in (int?[])[null, 0, 1, 2, 3])
        {
            listener.Mean(meant);
            listener.Hear(sound);
            count += listener.InTuneAfter is null ? 0 : 1;
        }

        return count;
    }
}
