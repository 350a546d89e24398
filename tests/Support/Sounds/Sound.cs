namespace Support.Sounds;

/// Synthesised sounds are mono samples at the rate that the library listens at.
internal static class Sound
{
    public const int Rate = 44100;

    public static float[] Silence(double seconds) => new float[(int)(seconds * Rate)];

    /// The frequency of a MIDI note, which may lie between two keys.
    public static double Frequency(double note) => 440 * Math.Pow(2, (note - 69) / 12);

    public static double Note(double frequency) => 69 + 12 * Math.Log2(frequency / 440);

    public static double Rms(ReadOnlySpan<float> samples)
    {
        double sum = 0;
        foreach (var sample in samples)
            sum += sample * (double)sample;
        return Math.Sqrt(sum / Math.Max(1, samples.Length));
    }

    /// How loud a struck sound is: its first 100 ms count.
    public static double StruckLevel(ReadOnlySpan<float> samples) =>
        Rms(samples[..Math.Min(samples.Length, Rate / 10)]);

    public static float[] Times(this float[] samples, double gain) =>
        Array.ConvertAll(samples, sample => (float)(sample * gain));

    /// The sound with <see cref="StruckLevel"/> at <paramref name="level"/>.
    public static float[] Struck(this float[] samples, double level) => samples.Times(level / StruckLevel(samples));

    /// Both sounds at once, the other one beginning later; as long as the first.
    public static float[] With(this float[] samples, float[] other, double after = 0)
    {
        var mixed = (float[])samples.Clone();
        var start = (int)(after * Rate);
        for (var i = 0; i < other.Length && start + i < mixed.Length; i++)
            mixed[start + i] += other[i];
        return mixed;
    }

    public static float[] Then(this float[] samples, float[] next) => [.. samples, .. next];
}
