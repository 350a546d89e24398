/*
 * Builds a plucked string by adding decaying sines to one buffer: first the partials, then three
 * low thumps of the body, then a burst of noise. One random generator, seeded by the pluck,
 * supplies the phases and the noise in this order, so equal plucks sound equal.
 */
namespace Cairnel.Tests.Sounds;

/// <summary>A plucked string as a sum of partials, each in two planes that fade at different speeds.</summary>
internal static class PartialString
{
    public static float[] Play(Pluck pluck)
    {
        var samples = Sound.Silence(pluck.Seconds);
        var random = new Random(pluck.Seed);
        // Dividing by this keeps partial 1 exactly at the pluck's frequency, while higher ones are
        // stretched upwards.
        var stretch = Math.Sqrt(1 + pluck.Stiffness);
        for (var n = 1; n <= 30; n++)
        {
            var frequency = n * pluck.Frequency * Math.Sqrt(1 + pluck.Stiffness * n * n) / stretch;
            if (frequency > 9000)
                break;
            // A partial with a node where the string is plucked stays silent: at position 0.5, the
            // even ones do.
            var strength = Math.Abs(Math.Sin(Math.PI * n * pluck.Position)) / Math.Pow(n, 1.3);
            if (n == 1)
                strength *= pluck.Fundamental;
            var ring = pluck.Ring / (1 + 0.25 * (n - 1) + frequency / 4000);
            Add(samples, frequency, 0.75 * strength, ring, random.NextDouble());
            Add(samples, frequency, 0.25 * strength, ring / 3, random.NextDouble());
        }
        foreach (var (frequency, strength) in new[] { (125, 0.4), (230, 0.5), (390, 0.3) })
            Add(samples, frequency, strength * pluck.Thump, 0.15, random.NextDouble());
        AddFinger(samples, random);
        return samples;
    }

    /// <summary>
    /// The ring is the time in which the sine falls to a thousandth, or by 60 dB. The phase is in
    /// turns, and a rise of 2 ms avoids a click.
    /// </summary>
    private static void Add(float[] samples, double frequency, double strength, double ring, double phase)
    {
        for (var i = 0; i < samples.Length; i++)
        {
            var time = (double)i / Sound.Rate;
            var rise = Math.Min(1, time / 0.002);
            samples[i] += (float)(rise * strength * Math.Pow(10, -3 * time / ring) *
                Math.Sin(2 * Math.PI * (frequency * time + phase)));
        }
    }

    /// <summary>The short scrape of the finger that leaves the string.</summary>
    private static void AddFinger(float[] samples, Random random)
    {
        for (var i = 0; i < Sound.Rate / 50 && i < samples.Length; i++)
            samples[i] += (float)(0.2 * (random.NextDouble() - 0.5) * Math.Exp(-i / 200.0));
    }
}
