using System.Numerics;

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
        if (start < 0)
        {
            sound = sound[Math.Min(-start, sound.Length)..];
            start = 0;
        }

        if (start >= track.Length)
            return;
        var length = Math.Min(sound.Length, track.Length - start);
        AddScaled(track.AsSpan(start, length), sound[..length], (float)gain);
    }

    /// As above, but its last moments die away.
    public static void AddStopped(
        this float[] track, ReadOnlySpan<float> sound, double second, double gain, double stop)
    {
        var last = Math.Min(sound.Length, (int)(stop * Rate));
        track.Add(sound[..^last], second, gain);
        Span<float> fading = stackalloc float[last];
        sound[^last..].CopyTo(fading);
        FadeOut(fading);
        track.Add(fading, second + (double)(sound.Length - last) / Rate, gain);
    }

    /// Lets the end die away, so that nothing breaks off.
    public static float[] FadeOut(this float[] sound, double seconds)
    {
        FadeOut(sound.AsSpan(sound.Length - Math.Min(sound.Length, (int)(seconds * Rate))));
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
            var energy = Energy(sound.Slice(start, Math.Min(window, sound.Length - start)));
            loudest = Math.Max(loudest, energy / window);
        }

        return Math.Sqrt(loudest);
    }

    /// Of all samples together.
    public static double Energy(ReadOnlySpan<float> sound)
    {
        double sum = 0;
        foreach (var sample in sound)
            sum += sample * (double)sample;
        return sum;
    }

    private static void FadeOut(Span<float> end)
    {
        for (var i = 0; i < end.Length; i++)
        {
            var rest = (float)(end.Length - 1 - i) / end.Length;
            end[i] *= rest * rest * (3 - 2 * rest);
        }
    }

    private static void AddScaled(Span<float> track, ReadOnlySpan<float> sound, float gain)
    {
        var i = 0;
        for (Vector<float> gains = new(gain); i <= sound.Length - Vector<float>.Count; i += Vector<float>.Count)
            (new Vector<float>(track[i..]) + gains * new Vector<float>(sound[i..])).CopyTo(track[i..]);
        for (; i < sound.Length; i++)
            track[i] += gain * sound[i];
    }
}
