namespace ContentBuilder.Playing;

/// How loud people find a sound, in LUFS (ITU-R BS.1770): high tones count more, pauses don't.
internal static class Loudness
{
    private const int Step = Track.Rate / 10, StepsOfBlock = 4;

    /// None gives what silence does.
    public static double Of(params float[][] channels)
    {
        var steps = new double[channels[0].Length / Step];
        foreach (var channel in channels)
            AddEnergies(channel, steps);
        double[] blocks =
        [
            .. Enumerable.Range(0, Math.Max(0, steps.Length - StepsOfBlock + 1))
                .Select(i => steps.AsSpan(i, StepsOfBlock).ToArray().Average()),
        ];
        var heard = blocks.Where(static block => Level(block) > -70).ToArray();
        var border = Level(heard.DefaultIfEmpty().Average()) - 10;
        return Level(heard.Where(block => Level(block) > border).DefaultIfEmpty().Average());
    }

    public static double Gain(double decibels) => Math.Pow(10, decibels / 20);

    private static double Level(double energy) => -0.691 + 10 * Math.Log10(energy + 1e-12);

    private static void AddEnergies(float[] sound, double[] steps)
    {
        // The head lifts high tones, and the ear misses the lowest. Both filters as the standard derives them.
        var (k, high, q) = (Math.Tan(Math.PI * 1681.974450955533 / Track.Rate), 1.584864701130855, 0.7071752369554196);
        var (band, whole) = (Math.Pow(high, 0.4996667741545416), 1 + k / q + k * k);
        var (b0, b1, b2) = ((high + band * k / q + k * k) / whole, 2 * (k * k - high) / whole,
            (high - band * k / q + k * k) / whole);
        var (a1, a2) = (2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole);
        var (low, lowQ) = (Math.Tan(Math.PI * 38.13547087602444 / Track.Rate), 0.5003270373238773);
        var lowWhole = 1 + low / lowQ + low * low;
        var (c1, c2) = (2 * (low * low - 1) / lowWhole, (1 - low / lowQ + low * low) / lowWhole);
        double x1 = 0, x2 = 0, y1 = 0, y2 = 0, z1 = 0, z2 = 0;
        for (var step = 0; step < steps.Length; step++)
        {
            double sum = 0;
            foreach (var sample in sound.AsSpan(step * Step, Step))
            {
                var lifted = b0 * sample + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
                var heard = lifted - 2 * y1 + y2 - c1 * z1 - c2 * z2;
                (x2, x1, y2, y1, z2, z1) = (x1, sample, y1, lifted, z1, heard);
                sum += heard * heard;
            }

            steps[step] += sum / Step;
        }
    }
}
