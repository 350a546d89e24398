/*
 * Sums up to 30 partials, three fixed tones scaled by Thump and a burst of finger noise into one
 * silent buffer. One Random, seeded by the pluck, is drawn from in that order, so adding or moving
 * a draw changes the later ones.
 */
namespace Support.Sounds;

/// <summary>Synthesises a plucked string as a sum of partials. Each vibrates in two planes that fade at different
/// speeds.</summary>
internal static class AdditiveString
{
    public static float[] Play(Pluck pluck)
    {
        var samples = Sound.Silence(pluck.Seconds);
        var random = new Random(pluck.Seed);
        // Dividing by this keeps partial 1 at the pluck's own frequency; with a stiffness of 8e-5,
        // partial 10 lies at about 10.04 times it.
        var stretch = Math.Sqrt(1 + pluck.Stiffness);
        for (var n = 1; n <= 30; n++)
        {
            var frequency = n * pluck.Frequency * Math.Sqrt(1 + pluck.Stiffness * n * n) / stretch;
            if (frequency > 9000)
                break;
            // Partials with a node at the plucked point vanish: at position 0.5, the even ones.
            var strength = Math.Abs(Math.Sin(Math.PI * n * pluck.Position)) / Math.Pow(n, 1.3);
            if (n == 1)
                strength *= pluck.Fundamental;
            var ring = pluck.Ring / (1 + 0.25 * (n - 1) + frequency / 4000);
            samples.AddTone(frequency, 0.75 * strength, 60 / ring, random.NextDouble());
            samples.AddTone(frequency, 0.25 * strength, 180 / ring, random.NextDouble());
        }
        foreach (var (frequency, strength) in new[] { (125, 0.4), (230, 0.5), (390, 0.3) })
            samples.AddTone(frequency, strength * pluck.Thump, 400, random.NextDouble());
        AddFinger(samples, random);
        return samples;
    }

    /// <summary>Adds the short noise of the finger on the string.</summary>
    private static void AddFinger(float[] samples, Random random)
    {
        // Lasts 20 ms, or less if the buffer is shorter.
        for (var i = 0; i < Sound.Rate / 50 && i < samples.Length; i++)
            samples[i] += (float)(0.2 * (random.NextDouble() - 0.5) * Math.Exp(-i / 200.0));
    }
}
