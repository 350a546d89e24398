/*
 * Supplies the coefficients with which the base class filters each sample.
 */
namespace Spare;

/// <summary>Removes frequencies below the cutoff.</summary>
public sealed class ButterworthHighPassFilter : ButterworthFilter
{
    protected override (float A1, float A2, float A3, float B1, float B2) CalculateCoefficients(float cutoff)
    {
        var c = cutoff;
        var a = 1 / (1 + MathF.Sqrt(2) * c + c * c);
        // The input weights a, -2a and a add up to 0, which removes a constant signal.
        return (a, -2 * a, a, 2 * (c * c - 1) * a, (1 - MathF.Sqrt(2) * c + c * c) * a);
    }
}
