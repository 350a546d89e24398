/*
 * Computes drum and kitchen sounds from formulas and keeps each one for later strokes. Get looks a
 * name up and, the first time, lets Make fill an array with filtered noise and then run the recipe
 * over it sample by sample. The recipes mix that noise with the decaying sines of Skin and Tone.
 * Musician.Drums adds the result to its track, scaled for each stroke.
 */
using System.Collections.Concurrent;

namespace ContentBuilder.Playing;

/// <summary>Short sounds that are made once: skins, wood, metal and whatever a kitchen offers.</summary>
internal static class Percussion
{
    /// <summary>
    /// Callers receive the kept array itself, so they must not write to it. Two threads may make
    /// the same sound at once, but only one result is kept.
    /// </summary>
    private static readonly ConcurrentDictionary<string, float[]> Made = new();

    /// <summary>
    /// Each recipe has a length in seconds and a formula of the time since the stroke (t) and the
    /// noise at that moment (n). In the clap, t % 0.011 restarts the burst at 0, 11 and 22 ms,
    /// before the longer decay sets in at 33 ms.
    /// </summary>
    private static readonly Dictionary<string, (double Seconds, Func<double, double, double> Sound)> Sounds = new()
    {
        // Skins: the pitch sinks a little while the skin comes to rest.
        // Small loudspeakers have no bass: there the knock has to do.
        ["kick"] = (0.35, static (t, n) =>
            Skin(t, 52, 1.3, 55, 14) + 0.3 * Tone(t, 124, 24) + 0.25 * Tone(t, 390, 70) + 0.3 * n * Fade(t, 180)),
        ["box"] = (0.3, static (t, n) =>
            0.8 * Skin(t, 66, 0.9, 60, 19) + 0.4 * Tone(t, 148, 26) + 0.3 * Tone(t, 415, 55) + 0.3 * n * Fade(t, 130)),
        ["stamp"] = (0.35, static (t, n) => Skin(t, 70, 0.8, 50, 20) + 0.5 * Tone(t, 168, 38) + 0.15 * n * Fade(t, 90)),
        ["snare"] = (0.25, static (t, n) => 0.5 * n * Fade(t, 22) + 0.5 * Skin(t, 185, 0.3, 80, 30)),
        ["tom"] = (0.4, static (t, n) => Skin(t, 105, 0.5, 40, 11) + 0.05 * n * Fade(t, 120)),
        ["conga"] = (0.35, static (t, n) =>
            Skin(t, 196, 0.25, 90, 15) + 0.3 * Tone(t, 410, 30) + 0.1 * n * Fade(t, 200)),
        ["conga low"] = (0.4, static (t, n) =>
            Skin(t, 147, 0.25, 80, 13) + 0.25 * Tone(t, 310, 28) + 0.08 * n * Fade(t, 200)),
        ["slap"] = (0.16, static (t, n) => 0.5 * n * Fade(t, 70) + 0.6 * Tone(t, 330, 55)),
        ["frame"] = (0.5, static (t, n) => Skin(t, 88, 0.3, 50, 9) + 0.3 * Tone(t, 187, 14) + 0.05 * n * Fade(t, 150)),
        ["rim"] = (0.12, static (t, n) => 0.5 * Tone(t, 520, 60) + 0.3 * n * Fade(t, 130)),
        // Brushes and grains.
        ["tap"] = (0.2, static (t, n) => 0.5 * n * Fade(t, 30) + 0.2 * Tone(t, 205, 40)),
        ["swish"] = (0.32, static (t, n) =>
            0.3 * n * Math.Sin(Math.PI * Math.Min(1, t / 0.3)) * Math.Sin(Math.PI * Math.Min(1, t / 0.3))),
        ["shaker"] = (0.1, static (t, n) => 0.5 * n * Math.Min(1, t / 0.014) * Fade(t, 55)),
        ["wave"] = (0.9, static (t, n) => 0.3 * n * Math.Pow(Math.Sin(Math.PI * Math.Min(1, t / 0.88)), 3)),
        ["scrape"] = (0.13, static (t, n) =>
            0.45 * n * (0.35
                + 0.65 * Math.Pow(Math.Sin(Math.PI * 62 * t), 2)) * Math.Sin(Math.PI * Math.Min(1, t / 0.125))),
        // Wood, hands and metal.
        ["clap"] = (0.22, static (t, n) =>
            0.55 * n * (Fade(t % 0.011, 190) * (t < 0.033 ? 1 : 0) + (t >= 0.033 ? Fade(t - 0.033, 42) : 0))),
        ["claves"] = (0.15, static (t, _) => Tone(t, 2350, 48) + 0.2 * Tone(t, 4900, 90)),
        ["wood"] = (0.2, static (t, _) => Tone(t, 880, 45) + 0.4 * Tone(t, 1510, 70)),
        ["drop"] = (0.2, static (t, _) => Tone(t, 1320 + 260 * Fade(t, 30), 50) + 0.2 * Tone(t, 2600, 80)),
        ["spoons"] = (0.1, static (t, n) =>
            0.5 * Tone(t, 2900, 85) + 0.4 * Tone(t, 4350, 110) + 0.2 * n * Fade(t, 160)),
        ["hat"] = (0.08, static (t, n) => 0.5 * n * Fade(t, 80)),
        ["cup"] = (0.9, static (t, _) => Tone(t, 1980, 7) + 0.6 * Tone(t, 4620, 12) + 0.3 * Tone(t, 7900, 22)),
        ["bell"] = (1.6, static (t, _) => Tone(t, 1568, 4) + 0.5 * Tone(t, 3310, 7) + 0.25 * Tone(t, 5650, 13)),
        ["lid"] = (0.9, static (t, n) => 0.4 * Tone(t, 830, 9) + 0.4 * Tone(t, 1370, 10) + 0.35 * Tone(t, 2210, 12)
            + 0.3 * Tone(t, 3490, 14) + 0.25 * n * Fade(t, 18)),
        ["cymbal"] = (1.4, static (t, n) => 0.35 * n * Fade(t, 4) * Math.Min(1, t / 0.004) + 0.08 * Tone(t, 3150, 6)),
    };

    /// <summary>
    /// The length of the name seeds the noise, so a sound is the same in each build, and "kick" and
    /// "clap" start from the same noise. A name without a recipe throws.
    /// </summary>
    public static float[] Get(string name) => Made.GetOrAdd(name, static name => Make(name.Length, Sounds[name]));

    /// <summary>
    /// The drop is counted in extra cycles within the phase, so the pitch glides without a jump. It
    /// starts at frequency + drop * haste: the kick at 52 + 1.3 * 55 = 123.5 Hz, sinking towards
    /// 52.
    /// </summary>
    private static double Skin(double time, double frequency, double drop, double haste, double fading) =>
        Math.Sin(2 * Math.PI * (frequency * time + drop * (1 - Fade(time, haste)))) * Fade(time, fading);

    private static double Tone(double time, double frequency, double fading) =>
        Math.Sin(2 * Math.PI * frequency * time) * Fade(time, fading);

    /// <summary>
    /// Starts at 1 and falls to about 37% after 1 / fading seconds, so a larger number means a
    /// shorter sound.
    /// </summary>
    private static double Fade(double time, double fading) => Math.Exp(-time * fading);

    private static float[] Make(int seed, (double Seconds, Func<double, double, double> Sound) recipe)
    {
        var samples = Track.Silence(recipe.Seconds);
        Random chance = new(seed);
        for (var i = 0; i < samples.Length; i++)
            samples[i] = (float)(chance.NextDouble() * 2 - 1);
        // Neither skins nor grains hiss.
        Filter.LowCut(1500, 0.5).Pass(samples, samples);
        Filter.HighCut(5500, 0.5).Pass(samples, samples);
        for (var i = 0; i < samples.Length; i++)
        {
            var time = (double)i / Track.Rate;
            // The noise is read from the very sample that the result replaces. The ramp over the
            // first 0.8 ms starts each sound from zero, without a click.
            samples[i] = (float)(recipe.Sound(time, 1.4 * samples[i]) * Math.Min(1, time / 0.0008));
        }

        // Some recipes still sound when their time is up: the kick's skin is then at about 0.7%.
        return samples.FadeOut(0.02);
    }
}
