namespace Support.Sounds;

/// <summary>Synthesises sounds without a pitch, and mains hum.</summary>
internal static class Noise
{
    public static float[] White(double seconds, double rms, int seed = 1)
    {
        var random = new Random(seed);
        var samples = Sound.Silence(seconds);
        for (var i = 0; i < samples.Length; i++)
            samples[i] = (float)(random.NextDouble() + random.NextDouble() + random.NextDouble() - 1.5);
        return samples.WithGain(rms / Sound.Rms(samples));
    }

    /// <summary>Noise that falls by 3 dB an octave, as in most rooms.</summary>
    public static float[] Pink(double seconds, double rms, int seed = 1)
    {
        var samples = White(seconds, 1, seed);
        double low = 0, middle = 0, high = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var white = samples[i];
            low = 0.99765 * low + white * 0.0990460;
            middle = 0.96300 * middle + white * 0.2965164;
            high = 0.57000 * high + white * 1.0526913;
            samples[i] = (float)(low + middle + high + white * 0.1848);
        }
        return samples.WithGain(rms / Sound.Rms(samples));
    }

    /// <summary>The low rush of a fan, with the tone of its blades.</summary>
    public static float[] Fan(double seconds, double rms, int seed = 1)
    {
        var samples = Pink(seconds, 1, seed);
        double low = 0;
        for (var i = 0; i < samples.Length; i++)
            samples[i] = (float)(low += 0.06 * (samples[i] - low));
        samples = samples.WithGain(1 / Sound.Rms(samples));
        var blades = 90 + seed % 40;
        for (var n = 1; n <= 4; n++)
            samples.AddTone(n * blades, 0.4 / n, 0, 0.1 * n);
        return samples.WithGain(rms / Sound.Rms(samples));
    }

    /// <summary>The mains hum that a badly shielded cable picks up.</summary>
    public static float[] Hum(double seconds, double rms, double mains, int seed = 1)
    {
        var random = new Random(seed);
        var overtones = new Complex[16];
        for (var n = 1; n <= overtones.Length; n++)
        {
            var strength = (n % 2 == 1 ? 1.0 : 0.35) * (0.4 + random.NextDouble()) / n;
            overtones[n - 1] = Complex.FromPolarCoordinates(strength, 2 * Math.PI * random.NextDouble());
        }

        // One period, and its first sample again, so that the last one can be interpolated.
        var wave = new float[4097];
        for (var i = 0; i < wave.Length; i++)
        {
            // Horner's method: the nth overtone is the nth power of the fundamental's phase.
            var turn = Complex.FromPolarCoordinates(1, 2 * Math.PI * i / (wave.Length - 1));
            var sum = Complex.Zero;
            for (var n = overtones.Length - 1; n >= 0; n--)
                sum = (sum + overtones[n]) * turn;
            wave[i] = (float)sum.Imaginary;
        }

        var samples = Sound.Silence(seconds);
        for (var i = 0; i < samples.Length; i++)
        {
            // The mains frequency is never constant. It varies slowly by a sixtieth of a hertz.
            var turns = 1 + mains * i / Sound.Rate + 0.05 * Math.Cos(i / (3.0 * Sound.Rate));
            var place = (turns - (int)turns) * (wave.Length - 1);
            var share = (float)(place - (int)place);
            samples[i] = wave[(int)place] + share * (wave[(int)place + 1] - wave[(int)place]);
        }

        return samples.WithGain(rms / Sound.Rms(samples));
    }

    /// <summary>Clapping hands, slightly irregular, two or three times a second.</summary>
    public static float[] Claps(double seconds, double rms, int seed = 1)
    {
        var random = new Random(seed);
        var samples = Sound.Silence(seconds);
        for (var time = 0.3; time < seconds; time += 0.35 + 0.15 * random.NextDouble())
        {
            var clap = White(0.08, 1, random.Next());
            for (var i = 0; i < clap.Length; i++)
                clap[i] *= (float)Math.Exp(-i / (0.006 * Sound.Rate));
            var palms = InstrumentBody.BandPass(clap, 900 + 900 * random.NextDouble(), 350);
            samples.Add(clap.WithGain(0.3).MixedWith(palms), time);
        }
        samples = RoomReverb.Apply(samples);
        return samples.WithGain(rms / Sound.Rms(samples));
    }
}
