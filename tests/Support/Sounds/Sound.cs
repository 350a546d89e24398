namespace Support.Sounds;

/// <summary>Mixes and measures synthesised sounds: mono samples at the rate of the microphone.</summary>
internal static class Sound
{
    public const int Rate = 44100;

    public static float[] Silence(double seconds) => new float[(int)(seconds * Rate)];

    /// <summary>Converts a MIDI note, which can have a fraction, to its frequency in Hz.</summary>
    public static double Frequency(double note) => 440 * Math.Pow(2, (note - 69) / 12);

    public static double Note(double frequency) => 69 + 12 * Math.Log2(frequency / 440);

    public static double Rms(ReadOnlySpan<float> samples)
    {
        double sum = 0;
        foreach (var sample in samples)
            sum += sample * (double)sample;
        return Math.Sqrt(sum / Math.Max(1, samples.Length));
    }

    /// <summary>The level of a plucked or strummed sound, measured over its first 100 ms.</summary>
    public static double StrumLevel(ReadOnlySpan<float> samples) =>
        Rms(samples[..Math.Min(samples.Length, Rate / 10)]);

    public static float[] WithGain(this float[] samples, double gain)
    {
        var louder = new float[samples.Length];
        louder.Add(samples, gain: gain);
        return louder;
    }

    /// <summary>Scales the sound so that its <see cref="StrumLevel"/> is <paramref name="level"/>.</summary>
    public static float[] WithStruckLevel(this float[] samples, double level) =>
        samples.WithGain(level / StrumLevel(samples));

    /// <summary>The sound as recorded by a device whose clock is slower than that of the player.</summary>
    /// <param name="millionths">The difference between the clocks in parts per million.</param>
    public static float[] WithClockDrift(this float[] samples, double millionths)
    {
        if (millionths == 0)
            return samples;
        var heard = new float[samples.Length];
        for (var i = 0; i < heard.Length; i++)
        {
            var at = i * (1 + millionths / 1e6);
            var before = Math.Min((int)at, samples.Length - 2);
            heard[i] = samples[before] + (float)(at - before) * (samples[before + 1] - samples[before]);
        }

        return heard;
    }

    /// <summary>Returns a mix of both sounds, as long as the first one.</summary>
    public static float[] MixedWith(this float[] samples, float[] other, double after = 0)
    {
        var mixed = (float[])samples.Clone();
        mixed.Add(other, after);
        return mixed;
    }

    /// <summary>Mixes another sound into this one, and cuts it off at the end.</summary>
    public static void Add(this float[] samples, float[] other, double after = 0, double gain = 1)
    {
        var target = samples.AsSpan(Math.Min((int)(after * Rate), samples.Length));
        var added = other.AsSpan(0, Math.Min(other.Length, target.Length));
        var factor = (float)gain;
        var i = 0;
        for (; i <= added.Length - Vector<float>.Count; i += Vector<float>.Count)
            (new Vector<float>(target[i..]) + factor * new Vector<float>(added[i..])).CopyTo(target[i..]);
        for (; i < added.Length; i++)
            target[i] += factor * added[i];
    }

    /// <summary>Adds a tone with an attack of 2 ms and an exponential decay.</summary>
    /// <param name="samples">What it is added to, from the first sample on.</param>
    /// <param name="frequency">In hertz.</param>
    /// <param name="strength">The amplitude at its beginning.</param>
    /// <param name="fading">Decibels lost each second.</param>
    /// <param name="phase">From 0 to 1.</param>
    public static void AddTone(
        this float[] samples, double frequency, double strength, double fading, double phase)
    {
        if (strength == 0)
            return;
        // A complex oscillator: each sample is the one before times a constant, and so is each block.
        const int block = Rate / 500;
        var step = Complex.FromPolarCoordinates(Math.Pow(10, -fading / 20 / Rate), 2 * Math.PI * frequency / Rate);
        Span<float> cosine = stackalloc float[block], sine = stackalloc float[block];
        var turn = Complex.One;
        for (var i = 0; i < block; i++, turn *= step)
            (cosine[i], sine[i]) = ((float)turn.Real, (float)turn.Imaginary);
        var tone = Complex.FromPolarCoordinates(strength, 2 * Math.PI * phase);
        for (var start = 0; start < samples.Length; start += block, tone *= turn)
        {
            float x = (float)tone.Real, y = (float)tone.Imaginary;
            var heard = samples.AsSpan(start, Math.Min(block, samples.Length - start));
            var i = 0;
            if (start == 0)
            {
                for (; i < heard.Length; i++)
                    heard[i] += (float)i / block * (x * sine[i] + y * cosine[i]);
            }

            for (; i <= heard.Length - Vector<float>.Count; i += Vector<float>.Count)
            {
                (new Vector<float>(heard[i..]) + x * new Vector<float>(sine[i..]) + y * new Vector<float>(cosine[i..]))
                    .CopyTo(heard[i..]);
            }

            for (; i < heard.Length; i++)
                heard[i] += x * sine[i] + y * cosine[i];
        }
    }

    public static float[] FollowedBy(this float[] samples, float[] next) => [.. samples, .. next];
}
