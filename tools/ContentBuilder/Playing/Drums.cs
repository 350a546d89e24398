/*
 * Renders three drum sounds once from formulas of time and noise, and keeps them as shared
 * samples. For each bar, the caller hands over a track, and scaled hits are mixed into it at
 * seconds counted from the bar's start.
 */
namespace ContentBuilder.Songs;

/// A wooden box to sit on, a brush on it, and a shaker.
internal static class Drums
{
    /// <summary>
    /// The phase's slope is the pitch: 62 + 54 * exp(-60 * time), so it drops from 116 Hz towards
    /// 62.
    /// </summary>
    private static readonly float[] Box = Make(0.3, static (time, _) =>
        Math.Sin(2 * Math.PI * (62 * time + 0.9 * (1 - Math.Exp(-time * 60)))) * Math.Exp(-time * 19));

    private static readonly float[] Brush = Make(0.22, static (time, noise) =>
        0.55 * noise * Math.Exp(-time * 26) + 0.3 * Math.Sin(2 * Math.PI * 205 * time) * Math.Exp(-time * 40));

    private static readonly float[] Shaker = Make(0.09,
        static (time, noise) => 0.5 * noise * Math.Min(1, time / 0.012) * Math.Exp(-time * 60));

    /// The box on strong beats, the brush on those between, the shaker twice a beat.
    public static void AddBar(float[] track, double second, double beat, Metre metre, int bar)
    {
        for (var i = 0; i < metre.Beats; i++)
        {
            var isStrong = metre.IsStrong(i);
            track.Add(isStrong ? Box : Brush, second + i * beat, isStrong ? 1 : metre.Beats % 3 == 0 ? 0.4 : 0.6);
            track.Add(Shaker, second + i * beat, 0.22);
            // The offbeat cycles through 0.34, 0.38 and 0.42; bar 1 starts at 0.38, bar 2 at 0.42.
            track.Add(Shaker, second + (i + 0.5) * beat, 0.34 + 0.04 * ((bar + i) % 3));
        }
    }

    private static float[] Make(double seconds, Func<double, double, double> sound)
    {
        var samples = Track.Silence(seconds);
        // Seeded by length, so every build draws the same noise.
        Random chance = new(samples.Length);
        double low = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var noise = chance.NextDouble() * 2 - 1;
            // Follows the slow part of the noise; subtracting it leaves the hiss.
            low += 0.25 * (noise - low);
            var time = (double)i / Track.Rate;
            samples[i] = (float)(sound(time, noise - low) * Math.Min(1, time / 0.0008));
        }

        return samples.FadeOut(0.02);
    }
}
