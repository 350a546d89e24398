using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>A tone that stands out of a spectrum.</summary>
internal readonly record struct Peak(float Frequency, float Power)
{
    /// <summary>How much it counts where tones are weighed. Weak ones count too, or a loud overtone would pass for a
    /// string.</summary>
    public double Weight { get; } = Math.Sqrt(Math.Sqrt(Power));
}

/// <summary>The tones that stand out of a spectrum, from low to high.</summary>
internal sealed class PeakList
{
    /// <summary>The power under which nothing is a tone, not even in a digital recording.</summary>
    public const float SilentPower = 1e-11f;

    /// <summary>What is weaker than the strongest tone by this much may be a part of its skirts.</summary>
    private const float MinPowerRatio = 1e-4f;

    private readonly Peak[] _peaks = new Peak[64];
    private int _count;

    public ReadOnlySpan<Peak> Peaks => _peaks.AsSpan(0, _count);

    /// <param name="spectrum">Where to look.</param>
    /// <param name="floor">The power that a tone has to exceed in each bin.</param>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public void Find(Spectrum spectrum, ReadOnlySpan<float> floor)
    {
        var power = spectrum.Power;
        var faintest = MinPowerRatio * VectorMath.Max(power);
        _count = 0;
        for (var i = 1; i < power.Length - 1 && _count < _peaks.Length; i++)
        {
            var value = power[i];
            // Most bins end the question here.
            if (value <= floor[i] || value <= faintest)
                continue;
            if (value > power[i - 1] && value >= power[i + 1])
                _peaks[_count++] = Interpolate(power, i, spectrum.BinWidth);
        }
    }

    /// <summary>Near its top the logarithm of a tone's power is a parabola, which tells where between the bins the tone
    /// is.</summary>
    private static Peak Interpolate(ReadOnlySpan<float> power, int bin, float binWidth)
    {
        var middle = MathF.Log(power[bin]);
        var before = MathF.Log(power[bin - 1] + float.Epsilon) - middle;
        var after = MathF.Log(power[bin + 1] + float.Epsilon) - middle;
        var shift = (before - after) / (2 * (before + after));
        return new Peak((bin + shift) * binWidth, power[bin] * MathF.Exp((after - before) * shift / 4));
    }
}
