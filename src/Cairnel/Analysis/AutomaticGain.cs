using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Follows a microphone that turns itself up and down. A song gets louder in all of its tones then; somebody
/// who plays along is heard in some of them only.</summary>
internal struct AutomaticGain()
{
    /// <summary>How far the factor may have moved a hop later, squared. With more, a soft strum on the song's own notes
    /// would pass for a song that got louder.</summary>
    private const float VarianceGrowth = 0.0003f;

    /// <summary>The part by which it comes back to 1 in a hop. What lasts is learned as the loudspeaker's.</summary>
    private const float ReturnPerHop = 0.002f;

    private const float MinFactor = 0.25f;
    private const float MaxFactor = 4;

    private float _variance = 0.1f;

    /// <summary>By how much the song is louder than expected.</summary>
    public float Factor { get; private set; } = 1;

    /// <param name="rest">What is heard beyond the song, by the factor known so far.</param>
    /// <param name="song">What is expected of it.</param>
    /// <param name="doubt">The power by which that may be wrong.</param>
    /// <param name="foreign">The power of what else is usually heard.</param>
    /// <returns>By how much the factor has grown.</returns>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public float Update(
        ReadOnlySpan<ComplexVector4> rest, ReadOnlySpan<ComplexVector4> song, ReadOnlySpan<Vector4> doubt,
        ReadOnlySpan<Vector4> foreign)
    {
        Vector4 product = default, power = default;
        for (var bin = 0; bin < rest.Length; bin++)
        {
            // A stroke that has just begun is not yet usual.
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
