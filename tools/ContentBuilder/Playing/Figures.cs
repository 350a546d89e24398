namespace ContentBuilder.Playing;

/// <summary>What can be measured of a recording.</summary>
internal static class Figures
{
    /// <summary>Hertz in the middle of each octave that matters.</summary>
    public static readonly int[] Octaves = [63, 125, 250, 500, 1000, 2000, 4000, 8000];

    /// <summary>How strong each octave is, in decibels against the strongest.</summary>
    public static double[] Spectrum(float[] sound)
    {
        var energies = Filter.Energies(sound, [.. Octaves.Select(static middle =>
            (Filter.LowCut(middle / Math.Sqrt(2)), Filter.HighCut(middle * Math.Sqrt(2))))]);
        double[] levels = [.. energies.Select(energy => Decibels(energy / sound.Length))];
        return [.. levels.Select(level => level - levels.Max())];
    }

    /// <summary>How strong these parts are where the ear looks for words and strings, in decibels.</summary>
    public static double[] Presence(float[][] channels, Range[] parts)
    {
        float[][] heard = [.. channels.Select(static channel => Between(channel, 300, 4000))];
        return [.. parts.Select(part => Decibels(heard.Sum(channel => Energy(channel.AsSpan(part)))))];
    }

    /// <summary>The highest point of the wave, which may lie between two samples, in decibels below what
    /// fits.</summary>
    public static double Peak(float[][] channels)
    {
        const int around = 8, places = 4;
        var highest = 0.0;
        foreach (var channel in channels)
        {
            for (var i = around; i < channel.Length - around; i++)
            {
                if (Math.Max(Math.Abs(channel[i]), Math.Abs(channel[i + 1])) > 0.7 * highest)
                {
                    for (var place = 0; place < places; place++)
                        highest = Math.Max(highest, Math.Abs(At(channel, i, (double)place / places)));
                }
            }
        }

        return Decibels(highest * highest);

        static double At(float[] sound, int i, double share)
        {
            if (share == 0)
                return sound[i];
            double sum = 0;
            for (var step = 1 - around; step <= around; step++)
            {
                var x = Math.PI * (share - step);
                sum += sound[i + step] * Math.Sin(x) / x * (0.5 + 0.5 * Math.Cos(x / around));
            }

            return sum;
        }
    }

    /// <summary>Seconds from each beat or half beat to the strum that belongs there, as heard.</summary>
    public static double[] StrumsOff(Band band) =>
    [
        .. band.Strummer.Strokes().Where(static stroke => stroke.Strength > 0.6)
            .Select(stroke => Onset(band.Ukulele, band.Sheet.Second(stroke.Bar, stroke.At))),
    ];

    private static float[] Between(float[] sound, double lowest, double highest)
    {
        var heard = new float[sound.Length];
        Filter.LowCut(lowest).Pass(sound, heard);
        Filter.HighCut(highest).Pass(heard, heard);
        return heard;
    }

    private static double Energy(ReadOnlySpan<float> sound) => Track.Energy(sound) / sound.Length;

    private static double Decibels(double energy) => 10 * Math.Log10(energy + 1e-12);

    /// <summary>Where the sound rises fastest around this second, against it.</summary>
    private static double Onset(float[] sound, double second)
    {
        const int step = Track.Rate / 1000, around = 25, before = 6;
        var energies = new double[2 * around + before];
        for (var i = 0; i < energies.Length; i++)
        {
            var start = (int)(second * Track.Rate) + (i - around - before) * step;
            // Fingers on strings are heard in the high tones.
            for (var at = start; at < start + step; at++)
                energies[i] += Math.Pow(sound[at] - 2 * sound[at - 1] + sound[at - 2], 2);
        }

        var fastest = Enumerable.Range(before, 2 * around - 1).MaxBy(i =>
            (energies[i] + energies[i + 1]) / (energies[(i - before)..i].Average() + 1e-9));
        return (fastest - before - around) / 1000.0;
    }
}
