using System.Numerics;

namespace Cairnel.Analysis;

/// <summary>Finds the fundamental whose multiples best explain the tones of a spectrum.</summary>
internal static class NoteSearch
{
    /// <summary>The highest pitch of strings, in hertz.</summary>
    public const double HighestStringHertz = 1400;
    /// <summary>The highest pitch of whistling, in hertz.</summary>
    public const double HighestWhistleHertz = 2200;

    private const double LowestHertz = 60;

    /// <summary>How much the usual stiffness raises partial n, relative to n².</summary>
    private const double Inharmonicity = 2e-5;

    /// <summary>Finds the best pitch.</summary>
    /// <param name="peaks">The tones of the spectrum.</param>
    /// <param name="ringingFrequency">The frequency of an earlier string that may still ring; 0 for none.</param>
    /// <param name="highest">The highest pitch to consider, in hertz.</param>
    /// <returns>The frequency, and how well it explains the tones, up to 1; both are 0 if there is no pitch.</returns>
    public static (double Frequency, double Fit) Find(
        ReadOnlySpan<Peak> peaks, double ringingFrequency, double highest = HighestStringHertz)
    {
        double totalWeight = 0, strongest = 0;
        foreach (var peak in peaks)
        {
            totalWeight += peak.Weight;
            strongest = Math.Max(strongest, peak.Weight);
        }
        (double Frequency, double Fit) best = (0, 0);
        foreach (var peak in peaks)
        {
            if (peak.Weight < strongest / 2)
                continue;
            // A loud tone is one of the first five partials of a string.
            for (var n = 1; n <= 5; n++)
            {
                var frequency = peak.Frequency / n;
                if (frequency < LowestHertz || frequency > highest)
                    continue;
                var candidate = Evaluate(frequency, peaks, totalWeight, ringingFrequency);
                if (candidate.Fit > best.Fit)
                    best = candidate;
            }
        }
        return best;
    }

    private static (double Frequency, double Fit) Evaluate(
        double frequency, ReadOnlySpan<Peak> peaks, double totalWeight, double ringingFrequency)
    {
        double explained = 0, pitchSum = 0, weightSum = 0;
        double power = 0, multiplesOfTwo = 0, multiplesOfThree = 0, multiplesOfEither = 0;
        uint foundPartials = 0;
        foreach (var peak in peaks)
        {
            var n = (int)Math.Round(peak.Frequency / frequency);
            if (n is 0 or > 16)
                continue;
            var stretch = 1 + Inharmonicity * n * n;
            var deviation = Math.Abs(peak.Frequency - n * frequency * stretch);
            if (deviation > Math.Min(0.2 * frequency, 4 + 0.003 * peak.Frequency))
                continue;
            var weight = peak.Weight;
            explained += weight;
            power += peak.Power;
            multiplesOfTwo += n % 2 == 0 ? peak.Power : 0;
            multiplesOfThree += n % 3 == 0 ? peak.Power : 0;
            multiplesOfEither += n % 2 == 0 || n % 3 == 0 ? peak.Power : 0;
            // Higher partials are too inexact for the pitch.
            if (n > 8)
                continue;
            foundPartials |= 1u << n;
            pitchSum += weight * peak.Frequency / stretch;
            weightSum += weight * n;
        }

        // A string may lack its fundamental, but hardly the second partial as well. If almost only every second or
        // third partial sounds, it is a higher string. If both do, these are two strings a fifth apart, one of which
        // still rings.
        const double negligiblePart = 0.005;
        var mayBeTwoStrings = StringReading.AreNear(2 * frequency, ringingFrequency)
            || StringReading.AreNear(3 * frequency, ringingFrequency);
        var higherPower = mayBeTwoStrings ? multiplesOfEither : Math.Max(multiplesOfTwo, multiplesOfThree);
        if ((foundPartials & 0b110) == 0 || higherPower > (1 - negligiblePart) * power)
            return (0, 0);
        var highestPartial = BitOperations.Log2(foundPartials);
        var missing = highestPartial - BitOperations.PopCount(foundPartials);
        return (pitchSum / weightSum, explained / totalWeight - 0.3 * missing / highestPartial);
    }
}
