namespace Engine;

/// <summary>The random numbers of the main thread. With a seed they are the same in every run.</summary>
public sealed class SeededRandom
{
    private Random _random = new();

    /// <summary>A random number from 0 up to, but not including, 1.</summary>
    public float NextFraction => _random.NextSingle();

    public void Seed(int seed) => _random = new(seed);

    /// <summary>Returns a random number from the lower bound up to, but not including, the upper one. If they are
    /// equal, returns that number.</summary>
    public int NextInt(int from, int to) => from == to ? from : _random.Next(from, to);

    public float NextFloat(float from, float to) => from + (to - from) * NextFraction;
}
