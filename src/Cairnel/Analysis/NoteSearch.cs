namespace Cairnel.Analysis;

/// <summary>Finds the fundamental whose multiples explain the tones of a spectrum best.</summary>
internal sealed class NoteSearch
{
    private const double Lowest = 60;
    private const double Highest = 1400;

    /// <summary>The pitch in hertz, and how well it explains what is heard, at most 1; 0 and 0 for nothing.</summary>
    public (double Frequency, double Fit) Find(ReadOnlySpan<Peak> peaks)
    {
        double all = 0, strongest = 0;
        foreach (var peak in peaks)
        {
            all += Weight(peak);
            strongest = Math.Max(strongest, Weight(peak));
        }
        (double Frequency, double Fit) best = (0, 0);
        foreach (var peak in peaks)
        {
            if (Weight(peak) < strongest / 2)
                continue;
            for (var n = 1; n <= 5; n++)
            {
                var frequency = (double)peak.Frequency / n;
                if (frequency is < Lowest or > Highest)
                    continue;
                var fit = Fit(peaks, ref frequency, all);
                if (fit > best.Fit)
                    best = (frequency, fit);
            }
        }
        return best;
    }

    private static double Weight(Peak peak) => Math.Sqrt(Math.Sqrt(peak.Power));

    private static double Fit(ReadOnlySpan<Peak> peaks, ref double frequency, double all)
    {
        double explained = 0, sum = 0, weights = 0;
        int found = 0, highest = 0;
        foreach (var peak in peaks)
        {
            var n = (int)Math.Round(peak.Frequency / frequency);
            if (n == 0 || n > 16)
                continue;
            var stretched = n * frequency * (1 + 2e-5 * n * n);
            if (Math.Abs(peak.Frequency - stretched) > Math.Min(0.2 * frequency, 6 + 0.012 * peak.Frequency))
                continue;
            var weight = Weight(peak);
            explained += weight;
            if (n <= 8)
            {
                found |= 1 << n;
                highest = Math.Max(highest, n);
                sum += weight * peak.Frequency / (1 + 2e-5 * n * n);
                weights += weight * n;
            }
        }
        if ((found & 0b1110) == 0)
            return 0;
        frequency = sum / weights;
        var missing = highest - System.Numerics.BitOperations.PopCount((uint)found);
        return explained / all - 0.3 * missing / highest;
    }
}
