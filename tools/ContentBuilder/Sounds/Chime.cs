/*
 * Adds up fading sine waves into one channel, which Effects mixes into its sounds.
 */
namespace ContentBuilder.Sounds;

/// <summary>A small metal bar under a felt hammer: what shines above the strings when something was achieved.</summary>
internal static class Chime
{
    private static readonly (double Ratio, double Strength, double Seconds)[] Partials =
        [(1, 1, 1.5), (2.002, 0.16, 0.9), (3.93, 0.22, 0.32), (8.9, 0.05, 0.09)];

    public static float[] Strike(double note, double seconds = 1.8)
    {
        var sound = Track.Silence(seconds);
        foreach (var (ratio, strength, ring) in Partials)
        {
            // Radians per sample. A partial near π, which is half the sample rate, is left out, as
            // beyond that it would fold back to a wrong pitch.
            var turn = 2 * Math.PI * ratio * Track.Frequency(note) / Track.Rate;
            if (turn > 2.5)
                continue;
            for (var i = 0; i < sound.Length; i++)
            {
                var time = (double)i / Track.Rate;
                var rise = 1 - Math.Exp(-time / 0.0012);
                // exp(-6.9) is about 0.001, so ring is the time in which a partial falls by 60 dB.
                sound[i] += (float)(strength * rise * Math.Exp(-6.9 * time / ring) * Math.Sin(turn * i));
            }
        }

        return sound.FadeOut(0.2);
    }
}
