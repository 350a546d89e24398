namespace ContentBuilder.Playing;

/// <summary>How loud people find a sound, in LUFS (ITU-R BS.1770): high tones count more, pauses don't.</summary>
internal static class Loudness
{
    private const int Step = Track.Rate / 10, StepsOfBlock = 4;

    /// <summary>None gives what silence does.</summary>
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

    /// <summary>The head lifts high tones, and the ear misses the lowest.</summary>
    private static void AddEnergies(float[] sound, double[] steps)
    {
        var head = Filter.Shelf(1681.974450955533, 1.584864701130855, 0.7071752369554196);
        var ear = Filter.LowCut(38.13547087602444, 0.5003270373238773);
        var heard = new float[Step];
        for (var step = 0; step < steps.Length; step++)
        {
            head.Pass(sound.AsSpan(step * Step, Step), heard);
            ear.Pass(heard, heard);
            steps[step] += Track.Energy(heard) / Step;
        }
    }
}
