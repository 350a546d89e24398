/*
 * Checks the forward transform against a Fourier sum computed term by term, and the inverse by
 * transforming samples there and back. The slow sum is independent of the fast algorithm, so an
 * error in the latter cannot hide in both.
 */
using System.Numerics;
using Cairnel.Analysis;

namespace Cairnel.Tests;

public sealed class RealFftTests
{
    [Theory]
    [InlineData(32)]
    [InlineData(128)]
    [InlineData(2048)]
    public void PowerEqualsThatOfAPlainFourierSum(int length)
    {
        var random = new Random(1);
        float[] samples = [.. Enumerable.Range(0, length).Select(_ => random.NextSingle() - 0.5f)];
        var power = new float[length / 2];
        new RealFft(length).ComputePower(samples, power);
        for (var bin = 0; bin < power.Length; bin++)
        {
            var sum = Complex.Zero;
            for (var i = 0; i < length; i++)
                sum += samples[i] * Complex.FromPolarCoordinates(1, -2 * Math.PI * bin * i / length);
            Assert.Equal(sum.Magnitude * sum.Magnitude, power[bin], 1e-3);
        }
    }

    [Theory]
    [InlineData(32)]
    [InlineData(128)]
    public void TheInverseRestoresTheSamples(int length)
    {
        // The highest bin is left out.
        float[] samples = [.. Enumerable.Range(0, length).Select(i => 0.3f + MathF.Sin(1 + 2 * MathF.PI * i / length))];
        RealFft transform = new(length);
        // There are four bins to a vector, so 32 samples need 4 vectors for bins 0 to 15.
        var bins = new ComplexVector4[length / 8];
        transform.Forward(samples, bins);
        var back = new float[length];
        transform.Inverse(bins, back);
        // The constant 0.3 in the samples also tests bin 0, which a sine alone would leave empty.
        Assert.All(samples.Zip(back), static pair => Assert.Equal(pair.First, pair.Second, 1e-4));
    }
}
