using System.Numerics;
using System.Runtime.InteropServices;

namespace ContentBuilder.Strings;

/// <summary>The force of a plucked string on the bridge, as a sum of its overtones. Each one swings across the top and
/// along it: the first is heard loud and fades soon, the second is what sings on.</summary>
internal static class NylonString
{
    private const double Stiffness = 3e-5;
    private const double Highest = 13000;

    /// <summary>Overtones weaker than this are silence.</summary>
    private const double Inaudible = 1e-6;

    /// <summary>Samples that are worked out side by side.</summary>
    private static readonly int Lanes = Vector<float>.Count;

    /// <summary>Parts of the force, and how much faster than the slower one each swing fades.</summary>
    private static readonly (double Share, double Haste, double Cents)[] Swings =
        [(0.7, 1.7, 0.12), (0.3, 0.72, -0.12)];

    public static float[] Play(in Pluck pluck)
    {
        var force = new float[(int)(pluck.Seconds * Track.Rate) / Lanes * Lanes];
        Random chance = new(pluck.Seed * 7919 + (int)(pluck.Note * 100));
        var position = pluck.Position * (0.94 + 0.12 * chance.NextDouble());
        var lowest = Track.Frequency(pluck.Note);
        for (var n = 1; n * lowest < Highest; n++)
        {
            var frequency = n * lowest * Math.Sqrt((1 + Stiffness * n * n) / (1 + Stiffness));
            var finger = Math.Exp(-Math.Pow(frequency / pluck.Brightness, 2) / 6);
            var strength = pluck.Strength * finger * Math.Sin(Math.PI * n * position) / n;
            if (Math.Abs(strength) < 2e-5)
                continue;
            foreach (var (share, haste, cents) in Swings)
            {
                AddSwing(force, frequency * Math.Pow(2, cents / 1200), strength * share,
                    haste * pluck.Damping * Fading(frequency));
            }
        }

        Release(force);
        AddScrape(force, pluck, chance);
        return force;
    }

    /// <summary>What air and the inside of the string take of an overtone, as the power of e in a second.</summary>
    private static double Fading(double frequency) => 1.1 + 0.0011 * frequency + 1e-6 * frequency * frequency;

    private static void AddSwing(float[] force, double frequency, double strength, double fading)
    {
        // A point that turns and shrinks by the same amount each sample. It begins where the finger held the string.
        var step = Complex.FromPolarCoordinates(
            Math.Exp(-fading / Track.Rate), 2 * Math.PI * frequency / Track.Rate);
        Span<double> x = stackalloc double[Lanes], y = stackalloc double[Lanes];
        Complex point = strength, leap = 1;
        for (var i = 0; i < Lanes; i++, point *= step, leap *= step)
            (x[i], y[i]) = (point.Real, point.Imaginary);
        Vector<double> x1 = new(x), x2 = new(x[(Lanes / 2)..]), y1 = new(y), y2 = new(y[(Lanes / 2)..]);
        var audible = Math.Max(0, Math.Log(Math.Abs(strength) / Inaudible) / fading * Track.Rate / Lanes);
        var samples = MemoryMarshal.Cast<float, Vector<float>>(force.AsSpan());
        foreach (ref var sample in samples[..(int)Math.Min(samples.Length, audible)])
        {
            sample += Vector.Narrow(x1, x2);
            (x1, y1) = (x1 * leap.Real - y1 * leap.Imaginary, x1 * leap.Imaginary + y1 * leap.Real);
            (x2, y2) = (x2 * leap.Real - y2 * leap.Imaginary, x2 * leap.Imaginary + y2 * leap.Real);
        }
    }

    /// <summary>The finger had pulled at the bridge for long, so the body hears no more than that the pull
    /// changes.</summary>
    private static void Release(float[] force)
    {
        const double slow = 0.02 * Track.Rate;
        var pull = force[0];
        for (var i = 0; i < force.Length && i < 12 * slow; i++)
            force[i] -= (float)(pull * Math.Exp(-i / slow));
    }

    /// <summary>The finger slides over the string before it lets go.</summary>
    private static void AddScrape(float[] force, in Pluck pluck, Random chance)
    {
        var length = Math.Min(force.Length, Track.Rate / 90);
        double soft = 0;
        for (var i = 0; i < length; i++)
        {
            soft += 0.6 * (chance.NextDouble() * 2 - 1 - soft);
            force[i] += (float)(pluck.Scrape * pluck.Strength * soft * Math.Sin(Math.PI * i / length));
        }
    }
}
