using System.Numerics;

namespace ContentBuilder;

/// <summary>Helpers for sounds of one channel: samples between −1 and 1.</summary>
internal static class Track
{
    /// <summary>Samples a second, in everything that is made here.</summary>
    public const int Rate = 44100;

    public static float[] Silence(double seconds) => new float[(int)(seconds * Rate)];

    /// <summary>Of a note by its MIDI number.</summary>
    public static double Frequency(double note) => 440 * Math.Pow(2, (note - 69) / 12);

    /// <summary>Adds a sound from this second on; what reaches past the end is dropped.</summary>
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

    /// <summary>As above, but its last moments die away.</summary>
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

    /// <summary>Lets the end die away, so that nothing breaks off.</summary>
    public static float[] FadeOut(this float[] sound, double seconds)
    {
        FadeOut(sound.AsSpan(sound.Length - Math.Min(sound.Length, (int)(seconds * Rate))));
        return sound;
    }

    /// <summary>Makes the loudest tenth of a second this loud, as far as no sample passes the peak.</summary>
    public static float[] Level(this float[] sound, double loudness, double peak = 0.89)
    {
        var gain = (float)Math.Min(loudness / Loudness(sound), peak / sound.Max(Math.Abs));
        for (var i = 0; i < sound.Length; i++)
            sound[i] *= gain;
        return sound;
    }

    /// <summary>The effective value of the loudest tenth of a second.</summary>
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

    /// <summary>Of all samples together.</summary>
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
