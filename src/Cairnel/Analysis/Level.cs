namespace Cairnel.Analysis;

internal static class Level
{
    /// The power of samples: the square of their root mean square.
    public static float Power(ReadOnlySpan<float> samples) => Rows.Product(samples, samples) / samples.Length;
}
