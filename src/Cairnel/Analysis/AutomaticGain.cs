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

    private float _variance = 0.1f;

    /// <summary>How much louder the song is than the echo filter expects, as a factor of the amplitude.</summary>
    public float Factor { get; private set; } = 1;

    /// <summary>Updates the factor with the next hop.</summary>
    /// <param name="rest">What is heard beyond the song, with the current factor.</param>
    /// <param name="song">The expected song.</param>
    /// <param name="doubt">The power of its likely error.</param>
    /// <param name="foreign">The usual power of other sounds.</param>
    /// <returns>The ratio of the new factor to the old one.</returns>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public float Update(
        ReadOnlySpan<ComplexVector4> rest, ReadOnlySpan<ComplexVector4> song, ReadOnlySpan<Vector4> doubt,
        ReadOnlySpan<Vector4> foreign)
    {
        Vector4 product = default, power = default;
        for (var bin = 0; bin < rest.Length; bin++)
        {
            // A new stroke isn't part of the usual power yet.
            var weight = Vector4.One
                / (doubt[bin] + foreign[bin] + rest[bin].Power + new Vector4(PeakList.SilentPower));
            product += weight * (rest[bin].Real * song[bin].Real + rest[bin].Imaginary * song[bin].Imaginary);
            power += weight * song[bin].Power;
        }

        _variance = 1 / (1 / (_variance + VarianceGrowth) + Vector4.Dot(power, Vector4.One));
        var before = Factor;
        var factor = before * (1 + _variance * Vector4.Dot(product, Vector4.One));
        Factor = Math.Clamp(factor + ReturnPerHop * (1 - factor), MinFactor, MaxFactor);
        return Factor / before;
    }
}
