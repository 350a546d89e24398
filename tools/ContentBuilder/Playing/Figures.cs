namespace ContentBuilder.Playing;

/// What can be measured of a recording.
internal static class Figures
{
    /// Percent of the energy below 250 Hz, up to 2 kHz, and above.
    public static (double Low, double Middle, double High) Spectrum(float[] sound)
    {
        double[] borders = [250, 2000], energies = [0, 0, 0];
        double low = 0, middle = 0;
        foreach (var sample in sound)
        {
            low += (1 - Math.Exp(-2 * Math.PI * borders[0] / Track.Rate)) * (sample - low);
            middle += (1 - Math.Exp(-2 * Math.PI * borders[1] / Track.Rate)) * (sample - middle);
            energies[0] += low * low;
            energies[1] += (middle - low) * (middle - low);
            energies[2] += (sample - middle) * (sample - middle);
        }

        var whole = energies.Sum() / 100;
        return (energies[0] / whole, energies[1] / whole, energies[2] / whole);
    }

    /// Seconds from each beat or half beat to the strum that belongs there, as heard.
    public static double[] StrumsOff(Band band) =>
    [
        .. band.Strummer.Strokes().Where(static stroke => stroke.Strength > 0.6)
            .Select(stroke => Onset(band.Ukulele, band.Sheet.Second(stroke.Bar, stroke.At))),
    ];

    /// Where the sound rises fastest around this second, against it.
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
