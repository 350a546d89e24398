namespace Cairnel.Analysis;

/// <summary>The tones that stand out of a spectrum, from low to high.</summary>
internal sealed class PeakList
{
    /// <summary>Peaks weaker than the strongest by this much are as likely its skirts.</summary>
    private const float Faintest = 1e-4f;

    private readonly Peak[] _peaks = new Peak[64];
    private int _count;

    public ReadOnlySpan<Peak> Peaks => _peaks.AsSpan(0, _count);

    /// <param name="spectrum">Where to look.</param>
    /// <param name="floor">The power that a tone has to exceed in each bin.</param>
    public void Find(Spectrum spectrum, ReadOnlySpan<float> floor)
    {
        var power = spectrum.Power;
        var strongest = 0f;
        foreach (var value in power)
            strongest = Math.Max(strongest, value);
        _count = 0;
        for (var i = 2; i < power.Length - 1 && _count < _peaks.Length; i++)
        {
            var value = power[i];
            if (value <= power[i - 1] || value < power[i + 1] || value < strongest * Faintest || value < floor[i])
                continue;
            // Near its top the logarithm of a tone's power is a parabola.
            float before = MathF.Log(power[i - 1] + float.Epsilon), after = MathF.Log(power[i + 1] + float.Epsilon);
            var top = MathF.Log(value);
            var shift = (after - before) / (2 * (2 * top - before - after) + 1e-9f);
            _peaks[_count++] = new Peak((i + shift) * spectrum.BinWidth, value * MathF.Exp((after - before) * shift / 4));
        }
    }
}
