namespace Cairnel.Analysis;

internal static class Level
{
    /// <summary>The power of samples: the square of their root mean square.</summary>
    public static float Power(ReadOnlySpan<float> samples) => VectorMath.Dot(samples, samples) / samples.Length;
}
