namespace Engine;

/// <summary>The chance that everybody on the main thread shares; seeded, it repeats itself.</summary>
public sealed class SeededRandom
{
    private Random _random = new();

    /// <summary>From 0 to 1.</summary>
    public float Fraction => _random.NextSingle();

    public void Seed(int seed) => _random = new(seed);

    /// <summary>From the lower bound up to, not including, the upper one; where they are equal, that one.</summary>
    public int NextInt(int from, int to) => from == to ? from : _random.Next(from, to);

    public float NextFloat(float from, float to) => from + (to - from) * Fraction;
}
