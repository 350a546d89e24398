namespace Support.Sounds;

/// <summary>Synthesises the strings of a random ukulele, whose body amplifies and damps the partials differently. The
/// levels match recordings of nylon strings: the first three partials are equally loud within 10 dB, and those above 2
/// kHz are 20 to 30 dB lower and lose 40 to 80 dB per second.</summary>
internal sealed class NylonStrings
{
    private readonly (double Frequency, double Width, double Gain)[] _modes;

    /// <param name="seed">Chooses the instrument.</param>
    public NylonStrings(int seed)
    {
        var random = new Random(seed);
        var modes = new List<(double, double, double)>();
        // The resonances of the air inside, of the top, and more and more above them, each randomly displaced.
        for (double frequency = 190 + 80 * random.NextDouble(), step = 1.9; frequency < 6000; frequency *= step)
        {
            var place = frequency * (0.92 + 0.16 * random.NextDouble());
            modes.Add((place, place / (8 + 17 * random.NextDouble()), 0.6 + 0.8 * random.NextDouble()));
            step = Math.Max(1.25, 0.85 * step);
        }

        _modes = [.. modes];
    }

    public float[] Play(Pluck pluck)
    {
        var samples = Sound.Silence(pluck.Seconds);
        var random = new Random(pluck.Seed);
        // A nail excites all partials. A fingertip is wide, and damps the highest ones.
        var softness = 800 + 5000 * pluck.Hardness;
        for (var n = 1; n <= 24; n++)
        {
            var frequency = n * pluck.Frequency * Math.Sqrt((1 + pluck.Stiffness * n * n) / (1 + pluck.Stiffness));
            if (frequency > 7000)
                break;
            var body = Response(frequency);
            var strength = body * Math.Sin(Math.PI * n * pluck.Position) / n * Math.Exp(-frequency / softness);
            var inner = 40 / pluck.Ring + 0.02 * frequency;
            // The string vibrates in two planes. The one towards the top loses more energy to the body, and fades sooner.
            samples.AddTone(frequency, strength, inner + 6 * body * body, random.NextDouble());
            samples.AddTone(
                frequency + 0.6 * random.NextDouble(), 0.3 * strength, inner + body * body, random.NextDouble());
        }

        // The knock of the hand excites the body, too.
        foreach (var (frequency, width, gain) in _modes.Take(4))
            samples.AddTone(frequency, 0.1 * gain * (1 + 4 * pluck.Thump), 27 * width, random.NextDouble());
        return samples;
    }

    /// <summary>Returns the body's gain at a frequency. There is little below the resonance of the air
    /// inside.</summary>
    private double Response(double frequency)
    {
        Complex sum = 0.25;
        foreach (var (place, width, gain) in _modes)
        {
            sum += gain * new Complex(0, width * frequency)
                / new Complex(place * place - frequency * frequency, width * frequency);
        }

        var below = Math.Pow(frequency / _modes[0].Frequency, 2);
        return sum.Magnitude * below / (1 + below) * 1.5;
    }
}
