namespace Cairnel.Analysis;

/// <summary>Measures how loud samples are.</summary>
internal static class Level
{
    /// <summary>Returns the mean of the squared samples.</summary>
    public static float Power(ReadOnlySpan<float> samples) => VectorMath.Dot(samples, samples) / samples.Length;
}
