namespace Support.Sounds;

/// <summary>Simulates the resonances of a small wooden instrument: the air inside, and two modes of its top.</summary>
internal static class InstrumentBody
{
    private static readonly (double Frequency, double Width, double Gain)[] Modes =
        [(245, 25, 0.6), (470, 40, 0.9), (910, 90, 0.5)];

    public static float[] Resonate(float[] samples)
    {
        var coloured = samples.WithGain(0.5);
        foreach (var (frequency, width, gain) in Modes)
            coloured.Add(BandPass(samples, frequency, width).WithGain(gain));
        return coloured;
    }

    /// <summary>Filters samples with a resonance, whose gain is 1 at its centre.</summary>
    public static float[] BandPass(float[] samples, double frequency, double width)
    {
        var radius = Math.Exp(-Math.PI * width / Sound.Rate);
        var turn = 2 * radius * Math.Cos(2 * Math.PI * frequency / Sound.Rate);
        var passed = new float[samples.Length];
        double last = 0, before = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var input = samples[i] - (i >= 2 ? samples[i - 2] : 0);
            var value = (1 - radius * radius) / 2 * input + turn * last - radius * radius * before;
            (before, last) = (last, value);
            passed[i] = (float)value;
        }
        return passed;
    }
}
