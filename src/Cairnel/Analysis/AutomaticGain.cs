using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Follows the automatic gain of a microphone. When the gain rises all tones of a song get louder, while an
/// instrument only adds some.</summary>
internal struct AutomaticGain()
{
    /// <summary>How much the factor may vary from hop to hop, squared. With more, a soft strum on the song's own notes
    /// would count as gain.</summary>
    private const float VarianceGrowth = 0.0003f;

    /// <summary>The part by which the factor returns to 1 in each hop. Lasting changes are learned by the echo
    /// filter.</summary>
    private const float ReturnPerHop = 0.002f;

    private const float MinFactor = 0.25f;
    private const float MaxFactor = 4;

    /// <summary>The variance of the factor's error. With more of it, the factor follows faster.</summary>
    private float _factorVariance = 0.1f;

    /// <summary>How much louder the song is than the echo filter expects, as a factor of the amplitude.</summary>
    public float Factor { get; private set; } = 1;

    /// <summary>Updates the factor with the next hop.</summary>
    /// <param name="residual">What is heard beyond the song, with the current factor.</param>
    /// <param name="echo">The expected song.</param>
    /// <param name="echoVariance">The power of its likely error.</param>
    /// <param name="residualPower">The usual power of other sounds.</param>
    /// <returns>The ratio of the new factor to the old one.</returns>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public float Update(
        ReadOnlySpan<ComplexVector4> residual, ReadOnlySpan<ComplexVector4> echo, ReadOnlySpan<Vector4> echoVariance,
        ReadOnlySpan<Vector4> residualPower)
    {
        Vector4 product = default, echoPower = default;
        for (var bin = 0; bin < residual.Length; bin++)
        {
            // A new strum isn't part of the usual power yet.
            var weight = Vector4.One
                / (echoVariance[bin] + residualPower[bin] + residual[bin].Power + new Vector4(PeakList.SilentPower));
            product += weight * (residual[bin].Real * echo[bin].Real + residual[bin].Imaginary * echo[bin].Imaginary);
            echoPower += weight * echo[bin].Power;
        }

        _factorVariance = 1 / (1 / (_factorVariance + VarianceGrowth) + Vector4.Dot(echoPower, Vector4.One));
        var previousFactor = Factor;
        var factor = previousFactor * (1 + _factorVariance * Vector4.Dot(product, Vector4.One));
        Factor = Math.Clamp(factor + ReturnPerHop * (1 - factor), MinFactor, MaxFactor);
        return Factor / previousFactor;
    }
}
