using Support.Sounds;

namespace Figures;

/// <summary>A hard pluck. The string's tension is higher at first, so the pitch begins sharp and falls.</summary>
internal static class HardPluck
{
    private const double Cents = 12;
    private const double Fall = 0.12;

    public static float[] Play(Pluck pluck)
    {
        var even = AdditiveString.Play(pluck with { Seconds = pluck.Seconds + 0.1, Hardness = 0.8 });
        var samples = Sound.Silence(pluck.Seconds);
        double at = 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var whole = (int)at;
            samples[i] = (float)(even[whole] + (at - whole) * (even[whole + 1] - even[whole]));
            at += Math.Pow(2, Cents / 1200 * Math.Exp(-i / (Fall * Sound.Rate)));
        }

        return samples;
    }
}
