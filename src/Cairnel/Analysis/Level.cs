using System.Numerics;
using System.Runtime.InteropServices;

namespace Cairnel.Analysis;

internal static class Level
{
    /// The power of samples: the square of their root mean square.
    public static float Power(ReadOnlySpan<float> samples)
    {
        var vectors = MemoryMarshal.Cast<float, Vector<float>>(samples);
        var sums = Vector<float>.Zero;
        foreach (var vector in vectors)
            sums += vector * vector;
        var sum = Vector.Sum(sums);
        foreach (var sample in samples[(vectors.Length * Vector<float>.Count)..])
            sum += sample * sample;
        return sum / samples.Length;
    }
}
