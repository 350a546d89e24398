namespace ContentBuilder;

/// Helpers for sounds of one channel: samples between −1 and 1.
internal static class Track
{
    /// Samples a second, in everything that is made here.
    public const int Rate = 44100;

    public static float[] Silence(double seconds) => new float[(int)(seconds * Rate)];

    /// Of a note by its MIDI number.
    public static double Frequency(double note) => 440 * Math.Pow(2, (note - 69) / 12);

    /// Adds a sound from this second on; what reaches past the end is dropped.
    public static void Add(this float[] track, ReadOnlySpan<float> sound, double second, double gain = 1)
    {
        var start = (int)Math.Round(second * Rate);
        for (var i = Math.Max(0, -start); i < sound.Length && start + i < track.Length; i++)
            track[start + i] += (float)(gain * sound[i]);
    }

    /// Lets the end die away, so that nothing breaks off.
    public static float[] FadeOut(this float[] sound, double seconds)
    {
        var length = Math.Min(sound.Length, (int)(seconds * Rate));
        for (var i = 0; i < length; i++)
        {
            var rest = (float)i / length;
            sound[^(i + 1)] *= rest * rest * (3 - 2 * rest);
        }

        return sound;
    }

    /// Makes the loudest tenth of a second this loud, as far as no sample passes the peak.
    public static float[] Level(this float[] sound, double loudness, double peak = 0.89)
    {
        var gain = (float)Math.Min(loudness / Loudness(sound), peak / sound.Max(Math.Abs));
        for (var i = 0; i < sound.Length; i++)
            sound[i] *= gain;
        return sound;
    }

    /// The effective value of the loudest tenth of a second.
    public static double Loudness(ReadOnlySpan<float> sound)
    {
        const int window = Rate / 10;
        double loudest = 0;
        for (var start = 0; start < sound.Length; start += window / 2)
        {
            double sum = 0;
            foreach (var sample in sound.Slice(start, Math.Min(window, sound.Length - start)))
                sum += sample * (double)sample;
            loudest = Math.Max(loudest, sum / window);
        }

        return Math.Sqrt(loudest);
    }
}
