/*
 * Compares the power that RealTransform computes for random samples with the squared magnitude of
 * a Fourier sum written out term by term.
 */
using System.Numerics;
using Cairnel.Analysis;

namespace Cairnel.Tests;

public sealed class RealTransformTests
{
    [Theory]
    [InlineData(32)]
    [InlineData(128)]
    [InlineData(2048)]
    public void Power_is_that_of_the_plain_sum(int length)
    {
        var random = new Random(1);
        float[] samples = [.. Enumerable.Range(0, length).Select(_ => random.NextSingle() - 0.5f)];
        // Only bins 0 to length / 2 - 1 are compared; the one at half the sample rate has no place
        // here.
        var power = new float[length / 2];
        new RealTransform(length).Power(samples, power);
        for (var bin = 0; bin < power.Length; bin++)
        {
            var sum = Complex.Zero;
            for (var i = 0; i < length; i++)
                sum += samples[i] * Complex.FromPolarCoordinates(1, -2 * Math.PI * bin * i / length);
            Assert.Equal(sum.Magnitude * sum.Magnitude, power[bin], 1e-3);
        }
    }
}
