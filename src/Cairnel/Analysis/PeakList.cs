using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>A tone in a spectrum.</summary>
internal readonly record struct Peak(float Frequency, float Power)
{
    /// <summary>The weight of the tone. It grows slowly with the power, so that weak tones count too, and a loud
    /// overtone isn't taken for a string.</summary>
    public double Weight { get; } = Math.Sqrt(Math.Sqrt(Power));
}

/// <summary>Finds the tones of a spectrum, from low to high.</summary>
internal sealed class PeakList
{
    /// <summary>The power below which nothing counts as a tone.</summary>
    public const float SilentPower = 1e-11f;

    /// <summary>Peaks weaker than the strongest one by this ratio may be its side lobes.</summary>
    private const float MinPowerRatio = 1e-4f;

    private readonly Peak[] _peaks = new Peak[64];
    private int _count;

    public ReadOnlySpan<Peak> Peaks => _peaks.AsSpan(0, _count);

    /// <param name="spectrum">The spectrum to search.</param>
    /// <param name="thresholds">The power that a tone has to exceed in each bin.</param>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public void Find(Spectrum spectrum, ReadOnlySpan<float> thresholds)
    {
        var power = spectrum.Power;
        var minPower = MinPowerRatio * VectorMath.Max(power);
        _count = 0;
        for (var i = 1; i < power.Length - 1 && _count < _peaks.Length; i++)
        {
            var value = power[i];
            // Most bins stop here.
            if (value <= thresholds[i] || value <= minPower)
                continue;
            if (value > power[i - 1] && value >= power[i + 1])
                _peaks[_count++] = Interpolate(power, i, spectrum.BinWidth);
        }
    }

    /// <summary>Interpolates the frequency and the power of a peak with a parabola through the logarithms.</summary>
    private static Peak Interpolate(ReadOnlySpan<float> power, int bin, float binWidth)
    {
        var middle = MathF.Log(power[bin]);
        // Epsilon avoids the logarithm of 0.
        var before = MathF.Log(power[bin - 1] + float.Epsilon) - middle;
        var after = MathF.Log(power[bin + 1] + float.Epsilon) - middle;
        var shift = (before - after) / (2 * (before + after));
        return new Peak((bin + shift) * binWidth, power[bin] * MathF.Exp((after - before) * shift / 4));
    }
}
