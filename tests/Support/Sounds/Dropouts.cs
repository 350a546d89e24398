namespace Support.Sounds;

/// <summary>The dropouts of a busy computer's output: again and again it has no samples left, and is silent until new
/// ones are mixed. From then on everything is heard later.</summary>
internal sealed class Dropouts
{
    /// <summary>The first samples after each dropout, and the silent samples until then, in ascending order.</summary>
    private readonly List<(int Start, int Delay)> _dropouts = [(0, 0)];

    /// <param name="length">How many samples are played.</param>
    /// <param name="seed">Determines when it drops out, and for how long.</param>
    /// <param name="everySeconds">The mean time between two dropouts.</param>
    public Dropouts(int length, int seed, double everySeconds = 5)
    {
        Random random = new(seed);
        var (start, delay) = (0, 0);
        while ((start += (int)(everySeconds * (0.4 + 1.2 * random.NextDouble()) * Sound.Rate)) < length)
        {
            // Most take less than 50 ms. Longer ones are rare.
            var seconds = random.Next(8) == 0 ? 0.7 * random.NextDouble()
                : 0.0002 * Math.Pow(250, random.NextDouble());
            delay += (int)(seconds * Sound.Rate);
            _dropouts.Add((start, delay));
        }
    }

    /// <summary>Creates a single dropout.</summary>
    /// <param name="start">The position of the sound, in seconds.</param>
    /// <param name="seconds">How long it is silent.</param>
    public Dropouts(double start, double seconds) =>
        _dropouts.Add(((int)(start * Sound.Rate), (int)(seconds * Sound.Rate)));

    /// <summary>How many samples are mixed ahead. Before each dropout, this buffer runs empty.</summary>
    public int BufferedSamples { get; init; }

    /// <summary>The time at which a position of the sound is heard, in seconds.</summary>
    public double HeardAt(double seconds) =>
        seconds + (double)_dropouts.FindLast(dropout => dropout.Start <= seconds * Sound.Rate).Delay / Sound.Rate;

    /// <summary>How many samples were mixed when this many were heard, silent ones included.</summary>
    public int CountPlayed(int heard)
    {
        var index = _dropouts.FindLastIndex(dropout => dropout.Start + dropout.Delay <= heard);
        var played = heard - _dropouts[index].Delay + BufferedSamples;
        return index + 1 < _dropouts.Count ? Math.Min(played, _dropouts[index + 1].Start) : played;
    }

    /// <summary>The sound as it is heard, with the same length.</summary>
    public float[] Apply(float[] samples)
    {
        var heard = new float[samples.Length];
        foreach (var ((start, delay), (end, _)) in _dropouts.Zip([.. _dropouts.Skip(1), (samples.Length, 0)]))
        {
            var length = Math.Min(end, samples.Length - delay) - start;
            samples.AsSpan(start, Math.Max(0, length)).CopyTo(heard.AsSpan(Math.Min(start + delay, heard.Length)));
        }

        return heard;
    }
}
