/*
 * Imitates a voice by filtering a source: Vowel sends pulses of air through three resonances, and
 * Consonant shapes a burst of noise. Talk strings both into phrases with pauses, while Sing holds
 * a single vowel; each scales its result to the requested level at the end. One Random made from
 * the seed is handed to the helpers, so adding or reordering its calls changes every sound after
 * them.
 */
namespace Support.Sounds;

/// <summary>Synthesises a babbling voice: vowels with a melody, fricatives, plosives and pauses.</summary>
internal static class Speech
{
    private static readonly double[][] Vowels =
    [
        [730, 1090, 2440], [270, 2290, 3010], [300, 870, 2240],
        [530, 1840, 2480], [570, 840, 2410], [660, 1720, 2410],
    ];

    /// <param name="seconds">How long it talks.</param>
    /// <param name="rms">How loud.</param>
    /// <param name="pitch">The average frequency of the voice in hertz.</param>
    /// <param name="seed">Chooses the sounds.</param>
    public static float[] Talk(double seconds, double rms, double pitch, int seed = 1)
    {
        var random = new Random(seed);
        var samples = Sound.Silence(seconds);
        for (var time = 0.2; time < seconds;)
        {
            // A phrase has 3 to 8 syllables, and starts 18% above the average pitch.
            var left = 3 + random.Next(6);
            var height = 1.18;
            while (left-- > 0 && time < seconds)
            {
                var length = 0.09 + 0.16 * random.NextDouble();
                // The factor lies between 0.9 and 1.04, 0.97 on average, so the melody tends to
                // sink during a phrase.
                var next = height * (0.9 + 0.14 * random.NextDouble());
                samples.Add(Consonant(random), time);
                // The consonant lasts 0.06 s, so its last 20 ms overlap the vowel.
                time += 0.04;
                samples.Add(Vowel(length, pitch * height, pitch * next, random), time);
                time += length * 0.9;
                // The next syllable starts at 0.8 or higher, though a glide may end as low as
                // 0.72.
                height = Math.Max(0.8, next);
            }
            time += 0.15 + 0.3 * random.NextDouble();
        }
        return samples.WithGain(rms / Sound.Rms(samples));
    }

    /// <summary>Sings one note on one vowel, with the small variations of a human voice.</summary>
    public static float[] Sing(int note, double seconds, double rms, int seed)
    {
        var random = new Random(seed);
        var frequency = Sound.Frequency(note + 0.3 * (random.NextDouble() - 0.5));
        var sung = Vowel(seconds, frequency, frequency, random, accent: 0);
        return sung.WithGain(rms / Sound.Rms(sung));
    }

    private static float[] Vowel(double seconds, double from, double to, Random random, double accent = 0.04)
    {
        var throat = Sound.Silence(seconds);
        double phase = 0, wobble = 0, flow = 0;
        for (var i = 0; i < throat.Length; i++)
        {
            var at = (double)i / throat.Length;
            var height = 1 + accent * Math.Sin(Math.PI * at) + wobble;
            // The phase counts periods. Summing it up keeps the wave continuous while the pitch
            // glides.
            phase += (from + (to - from) * at) * height / Sound.Rate;
            if (phase >= 1)
            {
                phase -= 1;
                // Drawn once a period, this shifts the pitch by up to 0.5% either way.
                wobble = 0.01 * (random.NextDouble() - 0.5);
            }
            var open = phase < 0.6 ? Math.Sin(Math.PI * phase / 0.6) : 0;
            // The throat is open for 60% of a period. The pulse is the change of the flow since
            // the last sample, not the flow itself.
            var pulse = open * open - flow;
            flow = open * open;
            // Fades in over the first eighth and out over the last, so that the vowel does not
            // click.
            throat[i] = (float)((pulse + 0.002 * (random.NextDouble() - 0.5)) * Math.Min(1, 8 * Math.Min(at, 1 - at)));
        }
        var formants = Vowels[random.Next(Vowels.Length)];
        return InstrumentBody.BandPass(throat, formants[0], 80)
            .MixedWith(InstrumentBody.BandPass(throat, formants[1], 100).WithGain(0.6))
            .MixedWith(InstrumentBody.BandPass(throat, formants[2], 140).WithGain(0.3)).WithGain(10);
    }

    private static float[] Consonant(Random random)
    {
        var breath = Noise.White(0.06, 0.3, random.Next());
        var stopped = random.Next(2) == 0;
        // A plosive decays by a factor of e every 250 samples, about 6 ms; a fricative swells and
        // fades over its whole length.
        for (var i = 0; i < breath.Length; i++)
            breath[i] *= (float)(stopped ? Math.Exp(-i / 250.0) : Math.Sin(Math.PI * i / breath.Length));
        return InstrumentBody.BandPass(breath, 2500 + 3000 * random.NextDouble(), 1200);
    }
}
